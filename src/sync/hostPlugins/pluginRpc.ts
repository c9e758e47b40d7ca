/** Calls methods of the plugins on a machine. */
import { isJsonObject } from '@/utils/json';
import { apiSocket } from '../apiSocket';
import { askMachine, throwIfRefused, withoutMissing } from '../ops/envelope';
import type { RpcParams } from '../socket/localHost';

type PluginCall = {
  pluginId: string;
  method: string;
  params?: RpcParams;
  /** The conversation for whose project the plugin acts. */
  ownerSessionId?: string;
};

type PluginCallOptions = { allowEmptyData?: boolean };

/** Calls a method for its effect. Rejects when the plugin refuses. */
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

/**
 * Calls a method for its data. Rejects unless the plugin reports success, and also without data where some is
 * required.
 */
export async function callPluginRpc(
  machineId: string,
  { pluginId, method, params = {}, ownerSessionId }: PluginCall,
  options?: PluginCallOptions,
): Promise<unknown> {
  const call = withoutMissing({ pluginId, method, params, ownerSessionId });
  const envelope = await apiSocket.machineRPC(machineId, 'plugin-rpc', call);
  return unwrapPluginRpcEnvelope(envelope, `${pluginId}/${method}`, options);
}

export function unwrapPluginRpcEnvelope(
  envelope: unknown,
  label: string,
  { allowEmptyData = false }: PluginCallOptions = {},
): unknown {
  if (!isJsonObject(envelope)) throw new Error(`Plugin RPC ${label} returned invalid envelope`);
  const { success, data, error } = envelope;
  if (success !== true) {
    const reason = typeof error === 'string' && error;
    throw new Error(
      reason || `Plugin RPC ${label} ${success === false ? 'failed' : 'missing success=true envelope'}`,
    );
  }
  if ((data === undefined || data === null) && !allowEmptyData) {
    throw new Error(`Plugin RPC ${label} returned empty data`);
  }
  return data;
}
