/** A single call to the daemon beside the app or to a machine: the caller chooses the path, and nothing is retried. */
import { apiSocket } from '@/sync/apiSocket';
import { callLocalDaemon, getLocalHostInfo, type RpcParams } from '@/sync/socket/localHost';
import { isRepeatable } from '@/sync/socket/repeatableCalls';
import { hasScopePrefix, readPlainAnswer, refusalOfCall, scopeMethod } from '@/sync/socket/rpcAnswers';
import { asChangeFailure, asRpcError, RpcError } from '@/utils/rpcError';

export type RpcTarget = 'local' | { machineId: string };

export const RPC_CALL_TIMEOUT_MS = 30_000;

/** These operations concern the disk of the whole device, and not the sessions of one machine. */
export const UNSCOPED_LOCAL_RPC_METHODS: ReadonlySet<string> = new Set([
  'disk-usage-summary',
  'disk-cleanup-preview',
  'disk-cleanup-run',
  'legacy-data-preview',
  'legacy-data-reclaim',
  'disk-pressure-check',
  'disk-cleanup-candidates',
]);

/** Only a relayed call has a time limit. A change whose answer is lost fails as `UnansweredChange`. */
export async function rpcCall(
  method: string,
  params: RpcParams,
  target: RpcTarget = 'local',
): Promise<unknown> {
  try {
    return await (target === 'local'
      ? localCall(method, params)
      : relayedCall(target.machineId, method, params));
  } catch (error) {
    throw isRepeatable(method, params) ? error : asChangeFailure(error);
  }
}

async function localCall(method: string, params: RpcParams): Promise<unknown> {
  const machineId = (await getLocalHostInfo())?.machineId;
  if (!machineId) throw new Error('Local RPC unavailable: machine identity not yet known');
  const isUnscoped = UNSCOPED_LOCAL_RPC_METHODS.has(method) || hasScopePrefix(machineId, method);
  return callLocalDaemon(machineId, method, params, isUnscoped).catch((error: unknown) => {
    throw asRpcError(error);
  });
}

async function relayedCall(machineId: string, method: string, params: RpcParams): Promise<unknown> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  // Starts before the call, whose own time limit is as long but has a less specific error.
  const tooLate = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(
      () => reject(new RpcError('timeout', `RPC call timed out: ${method}`)),
      RPC_CALL_TIMEOUT_MS,
    );
  });
  try {
    const call = apiSocket.emitRpcCall({ method: scopeMethod(machineId, method), params });
    const acknowledgement = await Promise.race([call, tooLate]);
    if (!acknowledgement.ok) throw refusalOfCall(acknowledgement, method);
    return readPlainAnswer(acknowledgement.result);
  } finally {
    clearTimeout(timer);
  }
}
