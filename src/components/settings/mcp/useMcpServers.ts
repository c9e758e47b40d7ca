/** The chosen machine, its MCP servers, and the actions on them. */
import { useEffect, useState } from 'react';
import { useAction } from '@/hooks/useAction';
import { useMachineReader } from '@/loading/useMachineReader';
import { Modal } from '@/modal';
import { askAbout } from '@/sync/machines/machineInWords';
import { refusal } from '@/sync/ops/envelope';
import {
  type McpServer,
  machineAddMCPServer,
  machineRemoveMCPServer,
  machineToggleMCPServer,
  mcpServerLists,
} from '@/sync/ops/mcpServers';
import { useAllMachines, useMachineFilter } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { isUnansweredChange } from '@/utils/rpcError';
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
      const answer = await machineToggleMCPServer(machineId, id, enabled);
      // Whether or not the change succeeded, the list shows the server's current state.
      await list.reload({ force: false });
      return answer;
    };
    await changes.run(change, { row: id });
  };

  const remove = async ({ id }: McpServer) => {
    if (!machineId) return;
    const question = askAbout(machineId, t('mcp.deleteConfirmMessage'));
    const isConfirmed = await Modal.confirm(t('mcp.deleteConfirmTitle'), question, {
      confirmText: t('common.delete'),
      destructive: true,
    });
    if (!isConfirmed) return;
    await changes.run(() => machineRemoveMCPServer(machineId, id), {
      row: id,
      onDone: () => list.reload({ force: false }),
      failureMessage: t('mcp.deleteFailed'),
    });
  };

  /**
   * Returns the reason for a failure, or null. The machine's message may repeat a secret, so it is shown and
   * not logged.
   */
  const add = async (fields: McpServerFields): Promise<string | null> => {
    if (!machineId) return `${t('mcp.addFailed')}${NO_MACHINE_SUFFIX}`;
    const { success, error } = await machineAddMCPServer(machineId, mcpServerConfig(fields)).catch(
      (failure: unknown) => refusal(isUnansweredChange(failure) ? failureWords(failure) : ''),
    );
    return success === true ? null : error || t('mcp.addFailed');
  };

  return { list, toggle, remove, add, isChanging: changes.isBusy };
}
