/**
 * Calls to machines and sessions: through the daemon beside the app where it can serve them, else through the server's
 * relay.
 */
import { systemClock } from '@/utils/clock';
import { LOCAL_FAILURE } from '@/utils/errorText';
import { pause } from '@/utils/pause';
import {
  asChangeFailure,
  asRpcError,
  isMachineNotConnectedError,
  isMissingHandlerError,
  isRetryableRelayError,
  isUndelivered,
  RpcError,
} from '@/utils/rpcError';
import { isConfirmedLocal, logTransportFallback, resolveMachineTransport } from '../daemonTransport';
import { MIGRATION_METHODS, requireMigrationEnabled } from '../ops/migrationGate';
import { attachActionIdToParams } from './actionIds';
import type { TransportRpcObservation } from './clientFlightRecorder';
import { localRpc, type RpcParams } from './localHost';
import { MachineOfflineError } from './machineOffline';
import { missingMethods } from './missingMethods';
import { observedCall } from './observedCall';
import { isRepeatable } from './repeatableCalls';
import {
  normalizeRelayedAnswer,
  normalizeSessionRpcId,
  offlineMachineAnswer,
  operationName,
  type RpcAcknowledgement,
  type RpcCallRecord,
  type RpcListFilter,
  refusalOfCall,
  scopeMethod,
} from './rpcAnswers';
import { isMachineKnownOffline, resolveSessionMachineId } from './sessionMachine';
import { sessionWakeGate } from './sessionWakeGate';

/** How long one machine call retries the relay. */
export const MACHINE_RPC_RETRY_BUDGET_MS = 35_000;

const RELAY_ATTEMPTS = 10;
const RETRY_PAUSE_STEP_MS = 500;
const RETRY_PAUSE_MAX_MS = 2_500;
const RETRY_MIN_LEFT_MS = 250;
const RETRY_SOCKET_WAIT_MS = 15_000;
const ACKNOWLEDGEMENT_TIMEOUT_MS = 30_000;
/** The machine downloads the plugin before it answers. */
const PLUGIN_INSTALL_METHOD = 'install-host-plugin-from-artifacts';
const PLUGIN_INSTALL_TIMEOUT_MS = 300_000;

/** The words of a host without its daemon. A daemon that runs may say that something else is "not connected". */
const DAEMON_UNREACHED =
  /\bnot tauri\b|connection refused|\b(?:daemon|control socket|pipe)\b.{0,40}\b(?:not (?:connected|running|ready|available|found)|unavailable|no such file)/i;

/** The relay trims the answer by these options. A local daemon ignores them and returns all of it. */
export type MachineRpcOptions = { omit?: readonly string[]; where?: RpcListFilter };

/** The socket client, as the calls use it. */
export type CallSocket = {
  canUseServerConnection(): boolean;
  waitForSocketConnected(timeoutMs?: number): Promise<void>;
  captureIdentityGuard(): () => void;
  captureConnection(): () => boolean;
  emitRpcCall(call: RpcCallRecord, timeoutMs?: number): Promise<RpcAcknowledgement>;
};

/**
 * Checks after every wait that the account is the same: an answer for another account must reach nobody. A change that
 * may have been made is not sent again, and fails as `UnansweredChange`.
 */
export async function callMachine(
  socket: CallSocket,
  machineId: string,
  method: string,
  params: RpcParams,
  options?: MachineRpcOptions,
): Promise<unknown> {
  const assertIdentity = socket.captureIdentityGuard();
  if (MIGRATION_METHODS.has(operationName(method))) requireMigrationEnabled();
  const route = await resolveMachineTransport(machineId);
  assertIdentity();

  const canRepeat = isRepeatable(method, params);
  let localFailure: RpcError | null = null;
  if (route.kind === 'local-ipc') {
    try {
      const answer = await localRpc(machineId, method, params);
      assertIdentity();
      return answer;
    } catch (error) {
      assertIdentity();
      localFailure = asLocalFailure(error);
      if (!canRepeat && !isUndelivered(localFailure)) throw asChangeFailure(localFailure);
      logTransportFallback(`machineRPC ${machineId}:${method}`, 'remote-rpc', route.reason, localFailure);
    }
  }
  if (!socket.canUseServerConnection()) {
    const answer = offlineMachineAnswer(method);
    if (answer !== undefined) return answer;
    throw localFailure ?? new RpcError('unsent', 'Server unavailable');
  }
  const relay = () =>
    rpcCallViaSocket(socket, {
      kind: 'machineRPC',
      scopeId: machineId,
      method,
      params,
      targetMachineId: machineId,
      ...options,
    });
  /** This computer has answered, so nobody needs to wait until the server reaches it. */
  const ownRefusal = isConfirmedLocal(route) && localFailure?.kind !== 'unsent' ? localFailure : null;
  const attempts = ownRefusal || isMachineKnownOffline(machineId) ? 1 : RELAY_ATTEMPTS;
  try {
    await socket.waitForSocketConnected(ownRefusal ? 0 : undefined);
    assertIdentity();
    return await relayWithRetries(relay, { socket, machineId, method, canRepeat, attempts, assertIdentity });
  } catch (error) {
    throw ownRefusal && isUndelivered(error) ? ownRefusal : error;
  }
}

/** Retries for a machine that comes back within the time budget. */
async function relayWithRetries(
  relay: () => Promise<unknown>,
  {
    socket,
    machineId,
    method,
    canRepeat,
    attempts,
    assertIdentity,
  }: {
    socket: CallSocket;
    machineId: string;
    method: string;
    canRepeat: boolean;
    attempts: number;
    assertIdentity: () => void;
  },
): Promise<unknown> {
  const refusal = missingMethods.recall(machineId, method);
  if (refusal !== undefined) throw refusal;
  const deadline = systemClock.now() + MACHINE_RPC_RETRY_BUDGET_MS;
  const leftMs = () => deadline - systemClock.now();
  for (let attempt = 1; ; attempt += 1) {
    try {
      return await relay();
    } catch (error) {
      assertIdentity();
      if (error instanceof MachineOfflineError) throw error;
      missingMethods.noteFailure(machineId, method, error);
      // A machine that has run the change may quote the relay's "not available" in its refusal.
      if (!canRepeat && !isMachineNotConnectedError(error)) throw asChangeFailure(error);
      if (!isRetryableRelayError(error) || attempt >= attempts || leftMs() <= RETRY_MIN_LEFT_MS) throw error;
      // Without a connection the next attempt fails by itself.
      await socket.waitForSocketConnected(Math.min(RETRY_SOCKET_WAIT_MS, leftMs())).catch(() => {});
      const pauseMs = Math.min(RETRY_PAUSE_STEP_MS * attempt, RETRY_PAUSE_MAX_MS, leftMs());
      if (pauseMs > 0) await pause(pauseMs);
      assertIdentity();
      if (leftMs() <= 0) throw error;
    }
  }
}

/** `check` is the caller's own guard: it fails once the call is no longer wanted. */
export async function callSession(
  socket: CallSocket,
  sessionId: string,
  method: string,
  params: RpcParams,
  check?: () => void,
): Promise<unknown> {
  check?.();
  const isSameConnection = socket.captureConnection();
  const canRepeat = isRepeatable(method, params);
  let isDispatched = false;
  const assertCurrent = () => {
    check?.();
    if (isSameConnection()) return;
    const message = 'Session RPC identity retired before dispatch';
    const failure = new RpcError(isDispatched ? 'disconnected' : 'unsent', message);
    throw canRepeat ? failure : asChangeFailure(failure);
  };
  const { sessionId: scopeId } = normalizeSessionRpcId(sessionId);
  const machineId = await resolveSessionMachineId(sessionId);
  assertCurrent();
  const route = await resolveMachineTransport(machineId);
  assertCurrent();

  if (route.kind === 'local-ipc') {
    isDispatched = true;
    try {
      const wakingMachineId = machineId ?? route.machineId;
      return await callSessionLocally(socket, { scopeId, method, params, wakingMachineId, assertCurrent });
    } catch (error) {
      assertCurrent();
      const localFailure = asLocalFailure(error);
      // The session runs on this computer, or on an unknown machine, or there is no server: the relay can't help.
      const isFinal = isConfirmedLocal(route) || !machineId || !socket.canUseServerConnection();
      if (!canRepeat && (isFinal || !isUndelivered(localFailure))) throw asChangeFailure(localFailure);
      if (isFinal) throw localFailure;
      logTransportFallback(`sessionRPC ${scopeId}:${method}`, 'remote-rpc', route.reason, localFailure);
    }
  }
  if (!socket.canUseServerConnection()) throw new RpcError('unsent', 'Server unavailable');
  await socket.waitForSocketConnected();
  assertCurrent();
  try {
    return await rpcCallViaSocket(socket, {
      kind: 'sessionRPC',
      scopeId,
      method,
      params,
      targetMachineId: machineId,
    });
  } catch (error) {
    throw canRepeat ? error : asChangeFailure(error);
  }
}

/** The daemon has no handler for a sleeping session, so the session is woken and the call repeated. */
async function callSessionLocally(
  socket: CallSocket,
  {
    scopeId,
    method,
    params,
    wakingMachineId,
    assertCurrent,
  }: {
    scopeId: string;
    method: string;
    params: RpcParams;
    wakingMachineId: string | undefined;
    assertCurrent: () => void;
  },
): Promise<unknown> {
  const call = async () => {
    const answer = await localRpc(scopeId, method, params, 'sessionRPC');
    assertCurrent();
    return answer;
  };
  try {
    return await call();
  } catch (error) {
    assertCurrent();
    if (!wakingMachineId || !isMissingHandlerError(error)) throw error;
    await sessionWakeGate.wake(scopeId, () =>
      callMachine(socket, wakingMachineId, 'reconnect-session', { sessionId: scopeId }),
    );
    assertCurrent();
    return call();
  }
}

async function rpcCallViaSocket(
  socket: CallSocket,
  {
    kind,
    scopeId,
    method,
    params,
    targetMachineId,
    omit,
    where,
  }: MachineRpcOptions & {
    kind: TransportRpcObservation['kind'];
    scopeId: string;
    method: string;
    params: RpcParams;
    targetMachineId: string | null;
  },
): Promise<unknown> {
  const { actionId, paramsWithActionId } = attachActionIdToParams(params);
  const call: RpcCallRecord = {
    method: scopeMethod(scopeId, method),
    params: paramsWithActionId,
    ...(targetMachineId && { targetMachineId }),
    ...(omit?.length && { omit }),
    ...(where && { where }),
  };
  const timeoutMs =
    operationName(method) === PLUGIN_INSTALL_METHOD ? PLUGIN_INSTALL_TIMEOUT_MS : ACKNOWLEDGEMENT_TIMEOUT_MS;
  return observedCall(
    { actionId, transport: 'remote-socket', kind, scopeId, method, request: call, rawParams: params },
    async () => {
      const acknowledgement = await socket.emitRpcCall(call, timeoutMs);
      if (acknowledgement.ok) return normalizeRelayedAnswer(acknowledgement.result);
      if (acknowledgement.code === 'machine-offline' && targetMachineId) {
        throw new MachineOfflineError(targetMachineId, acknowledgement.lastActiveAt);
      }
      throw refusalOfCall(acknowledgement, call.method);
    },
  );
}

/** The desktop host's refusals are plain texts. */
function asLocalFailure(error: unknown): RpcError {
  const failure = asRpcError(error);
  const text = error instanceof Error ? failure.message : LOCAL_FAILURE + failure.message;
  // The host could not hand the call to its daemon, so nothing has run.
  if (DAEMON_UNREACHED.test(text)) return new RpcError('unsent', text);
  return error instanceof Error ? failure : new RpcError(failure.kind, text);
}
