/** The MCP servers that provide tools for a conversation's agent. */
import { onDemand } from '@/components/ui/onDemand';
import { allOf, useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { Modal } from '@/modal';
import {
  mcpServerLists,
  type SessionMcpServers,
  sessionChangeMCPServers,
  sessionGetMCPServers,
} from '@/sync/ops/mcpServers';
import { t } from '@/text';

const SessionMcpSelector = onDemand(async () => (await import('./SessionMcpSelector')).SessionMcpSelector);

const NO_SERVERS: SessionMcpServers = { allServers: [], activeServerIds: [], isOwnChoice: false };

export function useSessionMcpControls(sessionId: string, machineId: string | undefined) {
  const servers = useKeyedLoad(allOf(sessionId, machineId), async (ids) => {
    const loaded = await sessionGetMCPServers(...ids);
    const { activeServerIds, isOwnChoice } = loaded;
    // The session may not have applied its own choice yet, so it is sent again, as a change that keeps what was chosen
    // since. A list that only reflects the machine's settings would override that choice.
    if (isOwnChoice && activeServerIds.length > 0)
      void sessionChangeMCPServers(sessionId, activeServerIds, activeServerIds);
    return loaded;
  });
  useReaderChanges(mcpServerLists, machineId, servers.reload);
  const current = servers.data ?? NO_SERVERS;

  const choose = async (selected: string[], before: readonly string[]) => {
    const show = (activeServerIds: string[]) => servers.update((shown) => ({ ...shown, activeServerIds }));
    show(selected);
    const { success, error, activeServerIds } = await sessionChangeMCPServers(sessionId, selected, before);
    // A load may have read the earlier choice meanwhile.
    if (success !== false) return show(activeServerIds);
    show(current.activeServerIds);
    void servers.reload();
    Modal.alert(t('i18nWobba.controlFailed', { label: t('mcp.title') }), error);
  };
  const open = () => {
    if (!machineId || current.allServers.length === 0) Modal.alert(t('mcp.title'), t('mcp.noServers'));
    else {
      const props = { sessionId, machineId, current, onSelectionChange: choose };
      Modal.show({ component: SessionMcpSelector, props });
    }
  };
  return { serverCount: current.allServers.length, activeCount: current.activeServerIds.length, open };
}
