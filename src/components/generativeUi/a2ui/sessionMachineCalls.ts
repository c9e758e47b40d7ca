/** The calls that an interface in a conversation may make to the conversation's machine. */
import { ensureLocalMachineId } from '@/sync/localMachineId';
import { machineCallMcpTool, machineCallPluginRpc } from '@/sync/ops/plugins';
import { storage } from '@/sync/store/storage';

const LOCAL_HOST_WAIT_MS = 1500;

type Args = Record<string, unknown>;

/** The machine on which the session runs, or else this computer's own. */
async function resolveSessionMachineId(sessionId?: string): Promise<string | null> {
  const session = sessionId ? storage.getState().sessions.get(sessionId) : undefined;
  return session?.metadata?.machineId || ensureLocalMachineId({ waitMs: LOCAL_HOST_WAIT_MS });
}

export async function callSessionMcpTool(
  sessionId: string | undefined,
  name: string,
  args: Args,
): Promise<unknown> {
  const machineId = await resolveSessionMachineId(sessionId);
  if (!machineId) throw new Error('No active machine connection for MCP tool');
  return machineCallMcpTool(machineId, name, args, sessionId);
}

/** The call is limited to the session's project. */
export async function callSessionPluginRpc(
  sessionId: string | undefined,
  pluginId: string,
  method: string,
  params: Args,
): Promise<unknown> {
  const machineId = await resolveSessionMachineId(sessionId);
  if (!machineId) throw new Error('No active machine connection for Plugin RPC');
  return machineCallPluginRpc(machineId, pluginId, method, params, sessionId);
}
