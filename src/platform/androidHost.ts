/** Access to the agent host embedded in some Android packages: owner calls, start, liveness and events. */
import { withDeadline } from '@/net/abort';
import {
  type LocalModelValues,
  listenDeviceEvent,
  type NorvoPhoneUseModule,
  norvoPhoneUseModule,
} from './norvoPhoneUse';

/** Also the deadline of every native operation that has none of its own. */
export const ANDROID_OWNER_RPC_TIMEOUT_MS = 15_000;
export const ANDROID_DAEMON_PROBE_TIMEOUT_MS = 3_000;

const BIND_GRACE_MS = 5_000;
const LOCAL_DAEMON_EVENT = 'NorvoLocalDaemonEvent';

export type AccountBind = {
  /** The machine's terminal link, which the signed-in account approves. */
  qrUrl?: string;
};

export function hasEmbeddedAndroidDaemon(): boolean {
  return norvoPhoneUseModule() !== null;
}

/** The phone-use features come with the embedded host. */
export function isAndroidPhoneUseAvailable(): boolean {
  return hasEmbeddedAndroidDaemon();
}

/** Calls one named operation of the host. Resolves to null when it has no result. */
export async function callAndroidOwnerRpc<T = unknown>(
  method: string,
  params: Record<string, unknown> = {},
  timeoutMs = ANDROID_OWNER_RPC_TIMEOUT_MS,
): Promise<T | null> {
  const module = norvoPhoneUseModule();
  if (!module) throw new Error('NorvoPhoneUse native module unavailable');
  const answer = await withDeadline(
    () => module.ownerRpc(method, JSON.stringify(params)),
    timeoutMs,
    `NorvoPhoneUse.ownerRpc(${method})`,
  );
  return answer ? JSON.parse(answer) : null;
}

export async function isAndroidLocalDaemonConnected(): Promise<boolean> {
  const module = norvoPhoneUseModule();
  if (!module) return false;
  try {
    if (module.isLocalDaemonConnected) {
      return await withDeadline(
        module.isLocalDaemonConnected(),
        ANDROID_DAEMON_PROBE_TIMEOUT_MS,
        'NorvoPhoneUse.isLocalDaemonConnected',
      );
    }
    await callAndroidOwnerRpc('get-local-host-info', {}, ANDROID_DAEMON_PROBE_TIMEOUT_MS);
    return true;
  } catch {
    return false;
  }
}

export async function startAndroidPhoneUseHost(): Promise<unknown> {
  return callPhoneUse('startHost', (module) => module.startHost(), false);
}

/** Opens a window of that many seconds in which an account can take over the embedded machine. */
export async function startAndroidAccountBind(serverUrl: string, seconds = 120): Promise<AccountBind> {
  const module = norvoPhoneUseModule();
  if (!module) throw new Error('Not on Android');
  const answer = await withDeadline(
    () => module.startAccountBind(serverUrl, seconds),
    Math.max(seconds * 1000 + BIND_GRACE_MS, ANDROID_OWNER_RPC_TIMEOUT_MS),
    'NorvoPhoneUse.startAccountBind',
  );
  return JSON.parse(answer);
}

export async function configureAndroidLocalModel(...values: LocalModelValues): Promise<unknown> {
  return callPhoneUse('configureModel', (module) => module.configureModel(...values), false);
}

/** One operation of the native module under the usual deadline, or the neutral answer without the module. */
export async function callPhoneUse<T>(
  operation: string,
  call: (module: NorvoPhoneUseModule) => Promise<T>,
  withoutModule: T,
): Promise<T> {
  const module = norvoPhoneUseModule();
  if (!module) return withoutModule;
  return withDeadline(() => call(module), ANDROID_OWNER_RPC_TIMEOUT_MS, `NorvoPhoneUse.${operation}`);
}

/** Subscribes to the host's events of one channel. Returns the function that removes the listener. */
export function listenAndroidLocalDaemonEvent<T = unknown>(
  channel: string,
  handler: (event: { payload: T }) => void,
): () => void {
  return listenDeviceEvent(LOCAL_DAEMON_EVENT, (value) => {
    try {
      const event: unknown = typeof value === 'string' ? JSON.parse(value) : value;
      if (!isChannelEvent(event) || event.channel !== channel) return;
      handler({ payload: event.payload as T });
    } catch {
      // One unreadable event, or one failing handler, must not end the device's event channel.
    }
  });
}

function isChannelEvent(value: unknown): value is { channel: unknown; payload?: unknown } {
  return typeof value === 'object' && value !== null && 'channel' in value;
}
