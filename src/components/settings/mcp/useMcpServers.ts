/** The machine whose MCP servers are shown, its servers, and their changes. */
import { useEffect, useState } from 'react';
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal';
import {
  type McpServer,
  machineAddMCPServer,
  machineListMCPServersStrict,
  machineRemoveMCPServer,
  machineToggleMCPServer,
} from '@/sync/ops/mcpServers';
import { useAllMachines, useMachineFilter } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { type McpServerFields, mcpServerConfig } from './mcpServerForm';

/** The same in every language. */
const NO_MACHINE_SUFFIX = ' (no machine selected)';

/** What the page showed last, for as long as the app runs. */
let lastMachineId: string | undefined;
let lastList: { machineId: string; servers: McpServer[] } | undefined;

export function useMcpMachine(routeMachineId: string | undefined) {
  const machines = useAllMachines();
  const { machineId: suggested } = useMachineFilter();
  const [chosen, choose] = useState(lastMachineId);
  // It stays when it goes offline, though the suggestion changes then: no other list slips under the finger.
  const isListed = machines.some(({ id }) => id === chosen);
  if (!isListed && suggested && suggested !== chosen) choose(suggested);
  const machineId = routeMachineId || chosen;
  useEffect(() => {
    lastMachineId = machineId;
  }, [machineId]);
  return { machines, machineId, choose };
}

export function useMcpServers(machineId: string | undefined) {
  const list = useKeyedLoad(
    machineId,
    async (id) => {
      const { servers } = await machineListMCPServersStrict(id);
      lastList = { machineId: id, servers };
      return servers;
    },
    // Another machine may have a server of the same id, and a press meant for the one would reach the other.
    { initialData: lastList && lastList.machineId === machineId ? lastList.servers : undefined },
  );
  const changes = useAction({ key: machineId, parallelRows: true });

  const toggle = async ({ id }: McpServer, enabled: boolean) => {
    if (!machineId) return;
    const change = async () => {
      await machineToggleMCPServer(machineId, id, enabled);
      // Whether or not it worked, the list tells how the server stands.
      await list.reload();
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
      onDone: () => list.reload(),
      onFailure: () => Modal.alert(t('common.error'), t('mcp.deleteFailed')),
    });
  };

  /** Gives why it failed, or null. The machine's words may repeat a secret, so they are shown and not logged. */
  const add = async (fields: McpServerFields): Promise<string | null> => {
    if (!machineId) return `${t('mcp.addFailed')}${NO_MACHINE_SUFFIX}`;
    const addTo = async () => {
      // The list on the page may lack what another device has added.
      const { servers } = await machineListMCPServersStrict(machineId);
      const takenIds = servers.map(({ id }) => id);
      return machineAddMCPServer(machineId, mcpServerConfig(fields, takenIds));
    };
    const answer = await addTo().catch(() => null);
    return answer?.success === true ? null : answer?.error || t('mcp.addFailed');
  };

  return { list, toggle, remove, add, isChanging: changes.isBusy };
}
