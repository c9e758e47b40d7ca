import { MCPSelectorModal } from '@/components/composer/pickers/MCPSelectorModal';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { type SessionMcpServers, sessionGetMCPServers } from '@/sync/ops/mcpServers';

/** Chooses a conversation's MCP servers from those that it uses now: another device may have changed them. */
export function SessionMcpSelector({
  sessionId,
  machineId,
  held,
  onSelectionChange,
  onClose,
}: {
  sessionId: string;
  machineId: string;
  /** Stands in when the machine can't be asked. */
  held: SessionMcpServers;
  onSelectionChange: (prefixes: string[]) => void;
  onClose: () => void;
}) {
  const { data = held } = useKeyedLoad([sessionId, machineId], ([session, machine]) =>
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
