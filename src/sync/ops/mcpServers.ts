/** The MCP servers that give agents their tools: those of a machine, and the ones that a session uses. */
import { z } from 'zod';
import { lenient, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import type { RpcParams } from '../socket/localHost';
import { askMachine, askMachineForList, askSession, foldFailure, refusal } from './envelope';

export const McpServerSchema = z.looseObject({
  id: z.string(),
  name: z.string().catch(''),
  enabled: z.boolean().catch(false),
  /** Begins the names of its tools; sessions choose their servers by it. */
  toolNamePrefix: optionalText,
  protocol: optionalText,
  /** "stdio" or another one, by its name or with its settings. */
  transport: lenient(z.union([z.string(), z.looseObject({ type: z.string() })])),
  /** What a "stdio" server is started with; others have an address. */
  command: optionalText,
  url: optionalText,
  /** "connected", "error" or another state. */
  status: optionalText,
  scope: optionalText,
  toolCount: optionalNumber,
  /** Why it last failed. */
  error: optionalText,
});

export type McpServer = z.infer<typeof McpServerSchema>;

export type NewMcpServer = {
  id: string;
  name: string;
  enabled: boolean;
  protocol: string;
  transport:
    | { type: 'stdio'; command: string; args?: readonly string[]; env?: Readonly<Record<string, string>> }
    | { type: 'streamable_http'; url: string; headers?: Readonly<Record<string, string>> };
};

export type SessionMcpServers = {
  allServers: McpServer[];
  activeServerIds: string[];
  /** The session told which it uses. Otherwise these are the ones that its machine has enabled. */
  isOwnChoice: boolean;
};

export async function machineListMCPServersStrict(machineId: string): Promise<{ servers: McpServer[] }> {
  const rows = await askMachineForList(machineId, 'list-mcp-servers', 'servers');
  return { servers: readRows(rows, McpServerSchema) };
}

export const machineListMCPServers = (machineId: string): Promise<{ servers: McpServer[] }> =>
  foldFailure(
    () => machineListMCPServersStrict(machineId),
    () => ({ servers: [] }),
  );

export const machineAddMCPServer = (machineId: string, server: NewMcpServer) =>
  askMachine(machineId, 'add-mcp-server', server);

export const machineRemoveMCPServer = (machineId: string, serverId: string) =>
  foldFailure(() => askMachine(machineId, 'remove-mcp-server', { serverId }), refusal);

export const machineToggleMCPServer = (machineId: string, serverId: string, enabled: boolean) =>
  foldFailure(
    () => askMachine(machineId, 'toggle-mcp-server', { serverId, enabled }),
    () => ({ success: false }),
  );

/** A session that tells no servers has the machine's, and uses those that are enabled unless it says which. */
export async function sessionGetMCPServers(sessionId: string, machineId: string): Promise<SessionMcpServers> {
  const told: RpcParams = await askSession(sessionId, 'get-session-mcp-servers').catch(() => ({}));
  const own = readRows(told.allServers, McpServerSchema);
  const allServers = own.length > 0 ? own : (await machineListMCPServersStrict(machineId)).servers;
  const isOwnChoice = Array.isArray(told.activeServerIds);
  const activeServerIds = isOwnChoice
    ? readRows(told.activeServerIds, z.string())
    : allServers.flatMap(({ enabled, toolNamePrefix }) => (enabled && toolNamePrefix) || []);
  return { allServers, activeServerIds, isOwnChoice };
}

export const sessionSetMCPServers = (sessionId: string, serverIds: readonly string[]) =>
  foldFailure(() => askSession(sessionId, 'set-session-mcp-servers', { serverIds }), refusal);
