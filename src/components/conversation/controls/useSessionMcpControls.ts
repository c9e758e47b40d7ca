/** The MCP servers from which a conversation's agent has its tools. */
import { onDemand } from '@/components/ui/onDemand';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal';
import { type SessionMcpServers, sessionGetMCPServers, sessionSetMCPServers } from '@/sync/ops/mcpServers';
import { t } from '@/text';

const SessionMcpSelector = onDemand(async () => (await import('./SessionMcpSelector')).SessionMcpSelector);

const NO_SERVERS: SessionMcpServers = { allServers: [], activeServerIds: [], isOwnChoice: false };

export function useSessionMcpControls(sessionId: string, machineId: string | undefined) {
  const servers = useKeyedLoad(machineId && [sessionId, machineId], async () => {
    if (!machineId) return NO_SERVERS;
    const loaded = await sessionGetMCPServers(sessionId, machineId);
    const { activeServerIds, isOwnChoice } = loaded;
    // The session may not have applied its choice yet. What only its machine has enabled would undo that choice.
    if (isOwnChoice && activeServerIds.length > 0) void sessionSetMCPServers(sessionId, activeServerIds);
    return loaded;
  });
  const held = servers.data ?? NO_SERVERS;

  const choose = async (activeServerIds: string[]) => {
    servers.update((before) => ({ ...before, activeServerIds }));
    const { success, error } = await sessionSetMCPServers(sessionId, activeServerIds);
    if (success !== false) return;
    servers.update((changed) => ({ ...changed, activeServerIds: held.activeServerIds }));
    void servers.reload();
    Modal.alert(t('i18nWobba.controlFailed', { label: t('mcp.title') }), error);
  };
  const open = () => {
    if (!machineId || held.allServers.length === 0) Modal.alert(t('mcp.title'), t('mcp.noServers'));
    else {
      const props = { sessionId, machineId, held, onSelectionChange: choose };
      Modal.show({ component: SessionMcpSelector, props });
    }
  };
  return { serverCount: held.allServers.length, activeCount: held.activeServerIds.length, open };
}
