/** Calls to the daemon that runs beside the app: behind the desktop host shell, or embedded in the Android package. */
import { z } from 'zod';
import { callAndroidOwnerRpc, hasEmbeddedAndroidDaemon } from '@/platform/androidHost';
import { invokeDesktopHost } from '@/platform/desktopHost';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { systemClock } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { optionalText } from '@/utils/lenient';
import { pause } from '@/utils/pause';
import { attachActionIdToParams } from './actionIds';
import type { TransportRpcObservation } from './clientFlightRecorder';
import { observedCall } from './observedCall';
import { hasScopePrefix } from './rpcAnswers';

const HOST_INFO_POLL_MS = 250;

export type RpcParams = Readonly<Record<string, unknown>>;

/** The daemon's description of itself. Unknown keys are kept. */
const LocalHostInfoSchema = z.looseObject({
  /** This device as a machine. */
  machineId: optionalText,
  /** For example "darwin-arm64". */
  platform: optionalText,
});

export type LocalHostInfo = z.infer<typeof LocalHostInfoSchema>;

let knownInfo: LocalHostInfo | null = null;
let lookup: { waitMs: number; result: Promise<LocalHostInfo | null> } | null = null;

/** Null without a daemon, or when it has not answered within the wait. Its answer is cached until the app ends. */
export async function getLocalHostInfo({
  waitMs = 0,
  forceRefresh = false,
}: {
  waitMs?: number;
  forceRefresh?: boolean;
} = {}): Promise<LocalHostInfo | null> {
  if (!hasLocalDaemon()) return null;
  if (!forceRefresh) {
    if (knownInfo) return knownInfo;
    if (lookup && lookup.waitMs >= waitMs) return lookup.result;
  }
  const started = { waitMs, result: lookUpHostInfo(waitMs) };
  lookup = started;
  try {
    return await started.result;
  } finally {
    if (lookup === started) lookup = null;
  }
}

/** Calls one operation and reports it to the flight recorder. The answer is returned as it came. */
export async function localRpc(
  scopeId: string,
  method: string,
  params: RpcParams,
  kind: TransportRpcObservation['kind'] = 'machineRPC',
): Promise<unknown> {
  const { actionId, paramsWithActionId } = attachActionIdToParams(params);
  return observedCall(
    {
      actionId,
      transport: 'local-ipc',
      kind,
      scopeId,
      method,
      request: paramsWithActionId,
      rawParams: params,
    },
    () => callLocalDaemon(scopeId, method, paramsWithActionId),
  );
}

/** Calls an operation that only the owner of this device may use. It is only ever sent to the local daemon. */
export async function localOwnerOnlyRpc(method: string, params: RpcParams): Promise<unknown> {
  if (hasEmbeddedAndroidDaemon()) return callAndroidOwnerRpc(method, params);
  return invokeDesktopHost('norvo_host_ipc', { method, scopeId: null, params });
}

/** `isUnscoped`: the operation belongs to the daemon itself and not to the machine or a session. */
export async function callLocalDaemon(
  scopeId: string,
  method: string,
  params: RpcParams,
  isUnscoped = hasScopePrefix(scopeId, method),
): Promise<unknown> {
  if (hasEmbeddedAndroidDaemon()) {
    return callAndroidOwnerRpc(isUnscoped ? method : `${scopeId}:${method}`, params);
  }
  return invokeWithOlderForm(
    ['norvo_host_ipc', { method, scopeId: isUnscoped ? null : scopeId, params }],
    // The older command wants a scope in every case.
    ['local_rpc', { method, scopeId: (isUnscoped && /^(.+?):/s.exec(method)?.[1]) || scopeId, params }],
  );
}

async function lookUpHostInfo(waitMs: number): Promise<LocalHostInfo | null> {
  const deadline = systemClock.now() + waitMs;
  for (;;) {
    try {
      const info = LocalHostInfoSchema.parse(await requestHostInfo());
      // Not cached while the daemon doesn't know its own id yet.
      if (info.machineId) knownInfo = info;
      return info;
    } catch {
      // It may still be starting.
      if (systemClock.now() + HOST_INFO_POLL_MS >= deadline) return null;
      await pause(HOST_INFO_POLL_MS);
    }
  }
}

function requestHostInfo(): Promise<unknown> {
  return hasEmbeddedAndroidDaemon()
    ? callAndroidOwnerRpc('get-local-host-info')
    : invokeWithOlderForm(['norvo_host_ipc_info', {}], ['get_local_host_info', {}]);
}

type HostCommand = [command: string, args: Record<string, unknown>];

async function invokeWithOlderForm(current: HostCommand, older: HostCommand): Promise<unknown> {
  try {
    return await invokeDesktopHost(...current);
  } catch (error) {
    if (!lacksHostCommand(error, current[0])) throw error;
    return invokeDesktopHost(...older);
  }
}

/** A host that is too old for a command names it in its refusal. So may a command that has run, but with other words. */
export function lacksHostCommand(error: unknown, command: string): boolean {
  const text = errorText(error);
  const isRefused = /(?:unknown|no such) command|not (?:found|allowed|supported|registered|implemented)/i;
  return text.includes(command) && isRefused.test(text);
}
