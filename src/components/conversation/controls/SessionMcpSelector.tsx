import { MCPSelectorModal } from '@/components/composer/pickers/MCPSelectorModal';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { type SessionMcpServers, sessionGetMCPServers } from '@/sync/ops/mcpServers';

/**
 * Lets the user choose a conversation's MCP servers. It loads the current choice first, since another device may have
 * changed it.
 */
export function SessionMcpSelector({
  sessionId,
  machineId,
  current,
  onSelectionChange,
  onClose,
}: {
  sessionId: string;
  machineId: string;
  /** The servers that were loaded before, which show until the machine answers. */
  current: SessionMcpServers;
  onSelectionChange: (prefixes: string[], before: readonly string[]) => void;
  onClose: () => void;
}) {
  const { data = current } = useKeyedLoad([sessionId, machineId], ([session, machine]) =>
    sessionGetMCPServers(session, machine),
  );
  return (
    <MCPSelectorModal
      servers={data.allServers}
      activeServerIds={data.activeServerIds}
      onSelectionChange={onSelectionChange}
      onClose={onClose}
    />
  );
}
