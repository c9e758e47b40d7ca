/** The MCP servers that provide tools for a conversation's agent. */
import { useRef } from 'react';
import { onDemand } from '@/components/ui/onDemand';
import { allOf, useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { Modal } from '@/modal';
import {
  mcpServerLists,
  type SessionMcpServers,
  sessionChangeMCPServers,
  sessionGetMCPServers,
  sessionSetMCPServers,
} from '@/sync/ops/mcpServers';
import { t } from '@/text';
import { systemClock } from '@/utils/clock';

const SessionMcpSelector = onDemand(async () => (await import('./SessionMcpSelector')).SessionMcpSelector);

/** An answer that took longer may no longer be true. */
const LATE_MS = 500;

const NO_SERVERS: SessionMcpServers = { allServers: [], activeServerIds: [], isOwnChoice: false };

export function useSessionMcpControls(sessionId: string, machineId: string | undefined) {
  const hasChosen = useRef(false);
  const servers = useKeyedLoad(allOf(sessionId, machineId), async (ids, { signal }) => {
    let askedAt = systemClock.now();
    let loaded = await sessionGetMCPServers(...ids);
    // Another device may have chosen other servers while an answer was on its way.
    const isLate = () => systemClock.now() - askedAt > LATE_MS;
    if (isLate()) {
      askedAt = systemClock.now();
      loaded = await sessionGetMCPServers(...ids);
    }
    const { activeServerIds, isOwnChoice } = loaded;
    // Sends the session's own choice again, which it may not have applied yet. A list that only reflects the machine's
    // settings would override that choice, and an answer from before the user's latest choice would undo it.
    const isLatest = !signal.aborted && !hasChosen.current && !isLate();
    if (isLatest && isOwnChoice && activeServerIds.length > 0)
      void sessionSetMCPServers(sessionId, activeServerIds);
    return loaded;
  });
  useReaderChanges(mcpServerLists, machineId, servers.reload);
  const current = servers.data ?? NO_SERVERS;

  const choose = async (selected: string[], before: readonly string[]) => {
    hasChosen.current = true;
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
