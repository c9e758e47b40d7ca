/** The MCP servers that give agents their tools: those of a machine, and the ones that a session uses. */
import { z } from 'zod';
import { createMachineReader } from '@/loading/machineReader';
import { createKeyQueue } from '@/utils/keyQueue';
import { lenient, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import type { RpcParams } from '../socket/localHost';
import {
  askMachine,
  askMachineForList,
  askSession,
  foldFailure,
  type MachineAnswer,
  refusal,
} from './envelope';
import { withLookUp } from './withLookUp';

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
  /**
   * True when the session itself reported which servers it uses. Otherwise these are the ones that its machine has
   * enabled.
   */
  isOwnChoice: boolean;
};

export async function machineListMCPServers(machineId: string): Promise<{ servers: McpServer[] }> {
  const rows = await askMachineForList(machineId, 'list-mcp-servers', 'servers');
  return { servers: readRows(rows, McpServerSchema) };
}

/** Read anew for each view, since a server may fail or connect at any time. */
export const mcpServerLists = createMachineReader(
  'MCP servers',
  async (machineId) => (await machineListMCPServers(machineId)).servers,
  { freshMs: 0 },
);

/** The machine would replace a server with the same id, so a taken one gets a number. */
export const machineAddMCPServer = (machineId: string, server: NewMcpServer): Promise<MachineAnswer> =>
  mcpServerLists.change(machineId, async () => {
    // Another device may have added a server since the list was read.
    const readIds = async () => (await mcpServerLists.read(machineId, { force: true })).map(({ id }) => id);
    const taken = await readIds();
    let { id } = server;
    for (let number = 2; taken.includes(id); number += 1) id = `${server.id}-${number}`;
    const add = () => askMachine(machineId, 'add-mcp-server', { ...server, id });
    return withLookUp(add, async () => (await readIds()).includes(id) && { success: true });
  });

const changeServers = (machineId: string, method: string, params: RpcParams) =>
  foldFailure(() => mcpServerLists.change(machineId, () => askMachine(machineId, method, params)), refusal);

export const machineRemoveMCPServer = (machineId: string, serverId: string) =>
  changeServers(machineId, 'remove-mcp-server', { serverId });

export const machineToggleMCPServer = (machineId: string, serverId: string, enabled: boolean) =>
  changeServers(machineId, 'toggle-mcp-server', { serverId, enabled });

/** A session that reports no servers has those of its machine, and uses the enabled ones unless it names others. */
export async function sessionGetMCPServers(sessionId: string, machineId: string): Promise<SessionMcpServers> {
  const reported: RpcParams = await askSession(sessionId, 'get-session-mcp-servers').catch(() => ({}));
  const own = readRows(reported.allServers, McpServerSchema);
  const allServers = own.length > 0 ? own : await mcpServerLists.read(machineId);
  const isOwnChoice = Array.isArray(reported.activeServerIds);
  const activeServerIds = isOwnChoice
    ? readRows(reported.activeServerIds, z.string())
    : allServers.flatMap(({ enabled, toolNamePrefix }) => (enabled && toolNamePrefix) || []);
  return { allServers, activeServerIds, isOwnChoice };
}

export const sessionSetMCPServers = (sessionId: string, serverIds: readonly string[]) =>
  foldFailure(() => askSession(sessionId, 'set-session-mcp-servers', { serverIds }), refusal);

const choices = createKeyQueue();

/** Changes the session's servers from `before` to `selected`. What another device has changed meanwhile stays. */
export const sessionChangeMCPServers = (
  sessionId: string,
  selected: readonly string[],
  before: readonly string[],
): Promise<MachineAnswer & { activeServerIds: string[] }> =>
  choices.run(sessionId, async () => {
    const reported: RpcParams = await askSession(sessionId, 'get-session-mcp-servers').catch(() => ({}));
    const latest = Array.isArray(reported.activeServerIds)
      ? readRows(reported.activeServerIds, z.string())
      : before;
    const activeServerIds = [
      ...selected.filter((id) => latest.includes(id) || !before.includes(id)),
      ...latest.filter((id) => !before.includes(id) && !selected.includes(id)),
    ];
    return { ...(await sessionSetMCPServers(sessionId, activeServerIds)), activeServerIds };
  });
