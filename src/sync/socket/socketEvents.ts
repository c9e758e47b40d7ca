/** Opens a socket object and handles its events, as long as it is the current one. */
import { Manager, type Socket } from 'socket.io-client';
import { z } from 'zod';
import { parseToken } from '@/auth/parseToken';
import { platformName } from '@/platform/runningApp';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import type { SocketStatus } from '../store/types';
import type { SocketLiveness } from './liveness';
import { missingMethods } from './missingMethods';
import { sessionWakeGate } from './sessionWakeGate';
import {
  createPushDictionaryDecoder,
  decodePushPayload,
  PUSH_COMPRESSIONS,
  RPC_COMPRESSIONS,
} from './wireCodecs';

export const USER_SOCKET_TRANSPORTS = ['websocket', 'polling'] as const;
/** The server can replace the token of a live connection. */
export const AUTH_UPDATE_CAPABILITY = 'auth.update.v1';
export const AUTH_UPDATE_EVENT = 'auth:update';

const SOCKET_PATH = '/v1/updates';
const CONNECT_TIMEOUT_MS = 30_000;
const ACKNOWLEDGEMENT_TIMEOUT_MS = 30_000;

const CapabilitiesSchema = z.object({ capabilities: z.array(z.unknown()) }).catch({ capabilities: [] });

/** Comes with every pushed event, for work that goes on after the handler has returned. */
export type PushSource = Readonly<{
  /** True while the connection that brought the event is up and the same account is signed in. */
  current(): boolean;
}>;

/** Events that don't come from the server have no source. */
export type PushHandler = (payload: unknown, source?: PushSource) => void;

export type SocketEventHost = {
  liveness: SocketLiveness;
  /** Whether the socket is still the current one and belongs to the signed-in account. */
  isOwned(): boolean;
  paneIdentityEpoch(): number;
  pushHandler(event: string): PushHandler | undefined;
  setServerCapabilities(capabilities: ReadonlySet<string>): void;
  updateStatus(status: SocketStatus): void;
  noteFailure(text: string): void;
  announceReconnected(): void;
  /** Gets a new token and connects with it; settles either way. */
  renewToken(reason: string): Promise<void>;
};

/** The token is read at every handshake, so that a reconnection presents the newest. */
export function openUserSocket({
  endpoint,
  readToken,
}: {
  endpoint: string;
  readToken: () => string;
}): Socket {
  const manager = new Manager(endpoint, {
    path: SOCKET_PATH,
    transports: [...USER_SOCKET_TRANSPORTS],
    tryAllTransports: true,
    timeout: CONNECT_TIMEOUT_MS,
  });
  return manager.socket('/', {
    ackTimeout: ACKNOWLEDGEMENT_TIMEOUT_MS,
    auth: (send) =>
      send({
        token: readToken(),
        clientType: 'user-scoped',
        rpcCompression: [...RPC_COMPRESSIONS],
        pushCompression: [...PUSH_COMPRESSIONS],
        platform: platformName(),
      }),
  });
}

export function sameTokenSubject(one: string, other: string): boolean {
  const subject = parseToken(one);
  return subject !== null && subject === parseToken(other);
}

export function installSocketEventHandlers(socket: Socket, host: SocketEventHost): void {
  const { liveness, isOwned } = host;
  let expandPush = createPushDictionaryDecoder();
  /** Null while the connection is down. */
  let source: PushSource | null = null;
  let isRenewingToken = false;

  const whenOwned =
    <Args extends unknown[]>(handle: (...args: Args) => void) =>
    (...args: Args) => {
      if (isOwned()) handle(...args);
    };

  const openSource = () => {
    const paneIdentity = host.paneIdentityEpoch();
    const opened: PushSource = Object.freeze({
      current: () => source === opened && isOwned() && host.paneIdentityEpoch() === paneIdentity,
    });
    return opened;
  };

  socket.onAny((event: string, packed: unknown) => {
    let payload: unknown;
    try {
      // Comes before any event is dropped: the next one may need what this one adds to the dictionary.
      payload = expandPush(packed);
    } catch {
      expandPush = createPushDictionaryDecoder();
      liveness.rebuildTransport(socket, 'push dictionary desync');
      return;
    }
    if (!source?.current()) return;
    liveness.noteTransportActivity();
    const handler = host.pushHandler(event);
    if (!handler) return;
    try {
      payload = decodePushPayload(payload);
    } catch {
      // An unreadable event is skipped.
      return;
    }
    handler(payload, source);
  });

  socket.on('connect', () => {
    expandPush = createPushDictionaryDecoder();
    if (!isOwned()) return;
    source = openSource();
    // Machines may have changed while the connection was lost, and the listeners notified below call them at once.
    missingMethods.clear();
    sessionWakeGate.clear();
    liveness.noteConnected();
    host.updateStatus('connected');
    if (!socket.recovered) host.announceReconnected();
  });

  socket.on('disconnect', (reason) => {
    source = null;
    if (!isOwned()) return;
    frontendLog(`[apiSocket] disconnect reason=${reason}`, 'warn');
    host.updateStatus('disconnected');
    if (reason === 'io client disconnect') return;
    host.noteFailure(reason);
    liveness.scheduleRecoveryIfGivenUp(reason);
  });

  socket.on('connect_error', async (error) => {
    if (!isOwned()) return;
    const message = errorText(error);
    host.updateStatus('error');
    frontendLog(`[apiSocket] connect_error message=${message}`, 'warn');
    host.noteFailure(message);
    if (isRenewingToken) return;
    if (/invalid authentication token/i.test(message)) {
      isRenewingToken = true;
      await host.renewToken('connect_error');
      isRenewingToken = false;
    }
    if (isOwned()) liveness.scheduleRecoveryIfGivenUp(message);
  });

  socket.on(
    'error',
    whenOwned(() => host.updateStatus('error')),
  );
  socket.on(
    'server:capabilities',
    whenOwned((announcement: unknown) => host.setServerCapabilities(readCapabilities(announcement))),
  );
  socket.on(
    'token:near-expiry',
    whenOwned(() => void host.renewToken('token-near-expiry')),
  );

  socket.io.on(
    'reconnect_attempt',
    whenOwned((attempt) => liveness.noteReconnectAttempt(attempt)),
  );
  socket.io.on(
    'reconnect_error',
    whenOwned((error) => host.noteFailure(errorText(error))),
  );
  socket.io.on(
    'ping',
    whenOwned(() => liveness.noteTransportActivity()),
  );
}

function readCapabilities(announcement: unknown): ReadonlySet<string> {
  const { capabilities } = CapabilitiesSchema.parse(announcement);
  return new Set(capabilities.filter((entry) => typeof entry === 'string'));
}
