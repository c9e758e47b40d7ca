import { askMachine, throwIfRefused } from '../ops/envelope';
import type { RpcParams } from '../socket/localHost';

/** Calls a plugin's method for its effect; fails when the plugin refuses. */
export async function runPluginRpc(
  machineId: string,
  pluginId: string,
  method: string,
  params: RpcParams,
): Promise<void> {
  throwIfRefused(
    await askMachine(machineId, 'plugin-rpc', { pluginId, method, params }),
    'plugin rpc failed',
  );
}
