/** The chosen machine, its MCP servers, and the actions on them. */
import { useEffect, useRef, useState } from 'react';
import { useAction } from '@/hooks/useAction';
import { useMachineReader } from '@/loading/useMachineReader';
import { Modal } from '@/modal';
import {
  type McpServer,
  machineAddMCPServer,
  machineRemoveMCPServer,
  machineToggleMCPServer,
  mcpServerLists,
} from '@/sync/ops/mcpServers';
import { useAllMachines, useMachineFilter } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { type McpServerFields, mcpServerConfig } from './mcpServerForm';

/** This text is the same in every language. */
const NO_MACHINE_SUFFIX = ' (no machine selected)';

/** The machine that the page has shown last since the start of the app. */
let lastMachineId: string | undefined;

export function useMcpMachine(routeMachineId: string | undefined) {
  const machines = useAllMachines();
  const { machineId: suggested } = useMachineFilter();
  const [chosen, choose] = useState(lastMachineId);
  // A machine that goes offline stays chosen, although the suggestion changes, so that the list isn't
  // replaced while the user presses it.
  const isListed = machines.some(({ id }) => id === chosen);
  if (!isListed && suggested && suggested !== chosen) choose(suggested);
  const machineId = routeMachineId || chosen;
  useEffect(() => {
    lastMachineId = machineId;
  }, [machineId]);
  return { machines, machineId, choose };
}

export function useMcpServers(machineId: string | undefined) {
  const list = useMachineReader(mcpServerLists, machineId);
  const changes = useAction({ key: machineId, parallelRows: true });

  const toggle = async ({ id }: McpServer, enabled: boolean) => {
    if (!machineId) return;
    const change = async () => {
      await machineToggleMCPServer(machineId, id, enabled);
      // Whether or not the change succeeded, the list shows the server's current state.
      await list.reload({ force: false });
    };
    await changes.run(change, { row: id });
  };

  const remove = async ({ id }: McpServer) => {
    if (!machineId) return;
    const isConfirmed = await Modal.confirm(t('mcp.deleteConfirmTitle'), t('mcp.deleteConfirmMessage'), {
      confirmText: t('common.delete'),
      destructive: true,
    });
    if (!isConfirmed) return;
    await changes.run(() => machineRemoveMCPServer(machineId, id), {
      row: id,
      onDone: () => list.reload({ force: false }),
      onFailure: () => Modal.alert(t('common.error'), t('mcp.deleteFailed')),
    });
  };

  /** The latest server whose addition got no answer. The machine may have added it, or may do so later. */
  const unanswered = useRef<{ machineId: string; fields: McpServerFields; id: string } | null>(null);
  /**
   * Returns the reason for a failure, or null. The machine's message may repeat a secret, so it is shown and
   * not logged.
   */
  const add = async (fields: McpServerFields): Promise<string | null> => {
    if (!machineId) return `${t('mcp.addFailed')}${NO_MACHINE_SUFFIX}`;
    // Another device may have added a server that the page doesn't list yet.
    const readIds = async () => (await mcpServerLists.read(machineId, { force: true })).map(({ id }) => id);
    const addTo = async () => {
      const { current: earlier } = unanswered;
      const isRepeated = earlier?.machineId === machineId && earlier.fields === fields;
      // With its earlier id, a repeated server replaces itself instead of being there twice.
      const takenIds = (await readIds()).filter((id) => !isRepeated || id !== earlier.id);
      const server = mcpServerConfig(fields, takenIds);
      unanswered.current = { machineId, fields, id: server.id };
      try {
        const answer = await machineAddMCPServer(machineId, server);
        unanswered.current = null;
        return answer;
      } catch (error) {
        if ((await readIds()).includes(server.id)) return { success: true, error: undefined };
        throw error;
      }
    };
    const answer = await addTo().catch(() => null);
    return answer?.success === true ? null : answer?.error || t('mcp.addFailed');
  };

  return { list, toggle, remove, add, isChanging: changes.isBusy };
}
