/**
 * The app's one real-time connection to the server. It sends messages and calls, dispatches what the server pushes, and
 * reports its status. `SocketLiveness` keeps it alive.
 */
import type { Socket } from 'socket.io-client';
import { z } from 'zod';
import { AuthExpiredError } from '@/auth/refreshExchange';
import { forceRefresh } from '@/auth/tokenRefresh';
import { TokenStorage } from '@/auth/tokenStorage';
import { errorText } from '@/utils/errorText';
import { createListeners } from '@/utils/listeners';
import { RpcError, rpcErrorKind } from '@/utils/rpcError';
import { frontendLog } from '@/utils/tauri';
import { installDaemonTransportHost } from './daemonTransport';
import { isServerAvailable } from './server/serverConfig';
import { CONDITIONAL_RPC_CAPABILITY, ConditionalCallCache } from './socket/conditionalCalls';
import {
  changeConnectionDetail,
  classifySocketFailure,
  INITIAL_SOCKET_CONNECTION_DETAIL,
  type SocketConnectionDetail,
} from './socket/connectionDetail';
import { SocketLiveness } from './socket/liveness';
import type { RpcParams } from './socket/localHost';
import { callMachine, callSession, type MachineRpcOptions } from './socket/relayedCalls';
import { type RpcAcknowledgement, type RpcCallRecord, readRpcAcknowledgement } from './socket/rpcAnswers';
import { performServerRequest, type ServerRequestOptions } from './socket/serverRequest';
import {
  AUTH_UPDATE_CAPABILITY,
  AUTH_UPDATE_EVENT,
  installSocketEventHandlers,
  openUserSocket,
  type PushHandler,
  sameTokenSubject,
} from './socket/socketEvents';
import { transportHost } from './socket/transportHost';
import { decodeRpcAcknowledgement } from './socket/wireCodecs';
import type { SocketStatus } from './store/types';

export type SocketConfig = {
  /** The server's base URL. */
  endpoint: string;
  /** The current access token. */
  token: string;
};

type Listener<T> = (value: T) => void;

const AUTH_UPDATE_TIMEOUT_MS = 10_000;

const REJECTED = { ok: false, error: 'rejected' };
const AuthUpdateAnswerSchema = z
  .object({ ok: z.boolean().catch(REJECTED.ok), error: z.string().catch(REJECTED.error) })
  .catch(REJECTED);

export class ApiSocket {
  private currentSocket: Socket | null = null;
  private config: SocketConfig | null = null;
  /** The sign-in has ended for good: there is no socket, and none opens before there is a new token. */
  private authExpired = false;
  private intentionallyClosed = false;
  private serverCapabilities: ReadonlySet<string> = new Set();
  private currentStatus: SocketStatus = 'disconnected';
  private detail = INITIAL_SOCKET_CONNECTION_DETAIL;
  private someCallFailed = false;
  private identityEpoch = () => 0;
  private paneIdentityEpoch = () => 0;

  private readonly conditionalCalls = new ConditionalCallCache();
  private readonly messageHandlers = new Map<string, PushHandler>();
  private readonly statusListeners = createListeners<[SocketStatus]>('socket status');
  private readonly detailListeners = createListeners<[SocketConnectionDetail]>('connection detail');
  private readonly capabilityListeners = createListeners<[ReadonlySet<string>]>('server capabilities');
  private readonly reconnectedListeners = createListeners('reconnect');

  private readonly liveness = new SocketLiveness({
    currentSocket: () => this.currentSocket,
    connect: () => this.connect(),
    isAuthExpired: () => this.authExpired,
    canUseServerConnection: () => this.canUseServerConnection(),
    getConnectionDetail: () => this.detail,
    publishDetail: (changes) => this.publishDetail(changes),
    updateStatus: (status) => this.updateStatus(status),
    refreshReconnectAuth: () => this.refreshReconnectAuth(),
    renewToken: (reason) => this.renewToken(reason),
  });

  /** The socket object outlasts reconnections; another one means another account, token or server. */
  get socket(): Socket | null {
    return this.currentSocket;
  }

  /** The function returns a number that changes with the signed-in account. */
  bindIdentityEpoch(read: () => number): void {
    this.identityEpoch = read;
  }

  /** The same for pushed events, which are dropped until the next connection when it changes. */
  bindPaneIdentityEpoch(read: () => number): void {
    this.paneIdentityEpoch = read;
  }

  /** The returned check fails once another account is signed in. */
  captureIdentityGuard(): () => void {
    const identity = this.identityEpoch();
    return () => {
      if (this.identityEpoch() !== identity) throw new Error('Submission identity changed');
    };
  }

  /**
   * Returns a function that checks whether the socket, or its absence, and the signed-in account are still the same.
   */
  captureConnection(): () => boolean {
    const socket = this.currentSocket;
    const identity = this.identityEpoch();
    return () => this.currentSocket === socket && this.identityEpoch() === identity;
  }

  /** Another account is signed in. `connect` opens its connection. */
  identityChanged(): void {
    this.conditionalCalls.clear();
    this.disconnect();
  }

  /** Connects to a server with a token. An existing connection to the same server, for the same account, is kept. */
  initialize({ endpoint, token }: SocketConfig): void {
    frontendLog(`[apiSocket] initializing endpoint=${endpoint}`);
    const current = this.config;
    const isSameServer = current?.endpoint === endpoint;
    if (current && this.currentSocket && isSameServer && sameTokenSubject(current.token, token)) {
      this.updateToken(token);
      return;
    }
    if (!isSameServer || current.token !== token) {
      this.disconnect();
      this.authExpired = false;
      this.config = { endpoint, token };
    }
    this.connect();
  }

  connect(): void {
    if (this.authExpired) return;
    const { config } = this;
    if (!config || !this.canUseServerConnection()) {
      this.disconnect();
      return;
    }
    if (this.currentSocket) return;
    this.intentionallyClosed = false;
    this.serverCapabilities = new Set();
    const socket = openUserSocket({ endpoint: config.endpoint, readToken: () => config.token });
    this.currentSocket = socket;
    installSocketEventHandlers(socket, {
      liveness: this.liveness,
      isOwned: this.captureConnection(),
      paneIdentityEpoch: () => this.paneIdentityEpoch(),
      pushHandler: (event) => this.messageHandlers.get(event),
      setServerCapabilities: (capabilities) => {
        this.serverCapabilities = capabilities;
        this.capabilityListeners.emit(capabilities);
      },
      updateStatus: (status) => this.updateStatus(status),
      noteFailure: (text) => this.noteFailure(text),
      announceReconnected: () => this.reconnectedListeners.emit(),
      renewToken: (reason) => this.renewToken(reason),
    });
    this.updateStatus('connecting');
    this.liveness.startHeartbeatWatchdog();
  }

  disconnect(): void {
    this.liveness.stop();
    this.intentionallyClosed = true;
    this.currentSocket?.disconnect();
    this.currentSocket = null;
    this.updateStatus('disconnected');
  }

  /** Switches to a newer token, without reconnecting if the server supports that. */
  updateToken(token: string): void {
    const { config, currentSocket } = this;
    if (!config || token === config.token) return;
    const canRotate =
      currentSocket?.connected &&
      this.hasServerCapability(AUTH_UPDATE_CAPABILITY) &&
      sameTokenSubject(config.token, token);
    config.token = token;
    this.authExpired = false;
    if (canRotate) void this.rotateInPlace(token);
    else this.reopen();
  }

  markAuthExpired(reason: string): void {
    if (!this.authExpired) {
      frontendLog(`[apiSocket] auth expired (${reason}); socket latched off until re-login`, 'warn');
    }
    this.authExpired = true;
    this.disconnect();
  }

  /** True if a user is signed in and the server is available. */
  canUseServerConnection(): boolean {
    return this.config !== null && this.config.token.trim() !== '' && isServerAvailable(this.config.endpoint);
  }

  /** Whether a connection is expected that will bring everything up to date. */
  reconnectCatchUpPending(): boolean {
    return this.currentStatus !== 'connected' && !this.authExpired && this.canUseServerConnection();
  }

  reconnectNow(reason?: string): void {
    this.liveness.reconnectNow(reason);
  }

  verifyTransport(reason: string): void {
    this.liveness.verifyTransport(reason);
  }

  ensureTransport(reason: string, timeoutMs?: number): Promise<void> {
    return this.liveness.ensureTransport(reason, timeoutMs);
  }

  waitForSocketConnected(timeoutMs?: number): Promise<void> {
    return this.liveness.waitForSocketConnected(timeoutMs);
  }

  waitUntilConnected(timeoutMs?: number): Promise<void> {
    return this.waitForSocketConnected(timeoutMs);
  }

  getConnectionDetail(): SocketConnectionDetail {
    return this.detail;
  }

  /** The listener is also called at once, with the current status. */
  readonly onStatusChange = (listener: Listener<SocketStatus>): (() => void) => {
    const remove = this.statusListeners.subscribe(listener);
    listener(this.currentStatus);
    return remove;
  };

  /** The listener is also called at once, with the current detail. */
  readonly onConnectionDetail = (listener: Listener<SocketConnectionDetail>): (() => void) => {
    const remove = this.detailListeners.subscribe(listener);
    listener(this.detail);
    return remove;
  };

  /**
   * The listener is called for every connection before which something may have been missed, including the first one.
   */
  readonly onReconnected = (listener: () => void): (() => void) => {
    return this.reconnectedListeners.subscribe(listener);
  };

  /** Whether a machine or a session has ever left a caller without an answer. */
  hasFailedCalls(): boolean {
    return this.someCallFailed;
  }

  hasServerCapability(name: string): boolean {
    return this.serverCapabilities.has(name);
  }

  onServerCapabilities(listener: Listener<ReadonlySet<string>>): () => void {
    return this.capabilityListeners.subscribe(listener);
  }

  /** An event has one handler: a later one replaces it, and removing either leaves the event without one. */
  onMessage(event: string, handler: PushHandler): () => void {
    this.messageHandlers.set(event, handler);
    return () => {
      this.messageHandlers.delete(event);
    };
  }

  /** For events that reach the app another way than through the server. */
  dispatchLocalMessage(event: string, payload: unknown): void {
    this.messageHandlers.get(event)?.(payload);
  }

  /** While the connection is down, the event waits for it. Returns false if there is none to wait for. */
  send(event: string, payload: unknown): boolean {
    this.currentSocket?.emit(event, payload);
    return this.currentSocket !== null;
  }

  emitVolatile(event: string, payload: unknown): boolean {
    return this.emitWithOptionalAck(event, payload);
  }

  /** Sends only while connected. An acknowledgement is ignored once that connection is lost. */
  emitWithOptionalAck(event: string, payload: unknown, onAck?: Listener<unknown>): boolean {
    const socket = this.currentSocket;
    if (!socket?.connected) return false;
    if (!onAck) {
      socket.emit(event, payload);
      return true;
    }
    socket.emit(event, payload, (failure: Error | null, acknowledgement: unknown) => {
      if (failure || this.currentSocket !== socket || !socket.connected) return;
      this.liveness.noteTransportActivity();
      onAck(acknowledgement);
    });
    return true;
  }

  async emitWithAck(event: string, payload: unknown, timeoutMs?: number): Promise<unknown> {
    const socket = this.currentSocket;
    if (!socket) throw new RpcError('unsent', 'Socket not connected');
    const isOwned = this.captureConnection();
    const retired = () => new RpcError('disconnected', 'RPC source retired during acknowledgement');
    const target = timeoutMs === undefined ? socket : socket.timeout(timeoutMs);
    const acknowledgement: unknown = await target.emitWithAck(event, payload).catch((error: unknown) => {
      throw isOwned() ? connectionFailure(error) : retired();
    });
    if (!isOwned()) throw retired();
    this.liveness.noteTransportActivity();
    return event === 'rpc-call' ? decodeRpcAcknowledgement(acknowledgement) : acknowledgement;
  }

  /** Calls an operation of a machine, by the route that reaches it. */
  machineRPC(
    machineId: string,
    method: string,
    params: RpcParams,
    options?: MachineRpcOptions,
  ): Promise<unknown> {
    return this.noteOutcome(callMachine(this, machineId, method, params, options));
  }

  /** The same as `machineRPC`. */
  readonly callTypedRpc: ApiSocket['machineRPC'] = (...call) => this.machineRPC(...call);

  /** Calls an operation of a session. `check` throws once the caller no longer wants the answer. */
  sessionRPC(sessionId: string, method: string, params: RpcParams, check?: () => void): Promise<unknown> {
    return this.noteOutcome(callSession(this, sessionId, method, params, check));
  }

  /** Sends one call over the relay, without retries. */
  emitRpcCall(call: RpcCallRecord, timeoutMs?: number): Promise<RpcAcknowledgement> {
    const emit = async (record: RpcCallRecord) =>
      readRpcAcknowledgement(await this.emitWithAck('rpc-call', record, timeoutMs));
    return this.hasServerCapability(CONDITIONAL_RPC_CAPABILITY)
      ? this.conditionalCalls.ask(call, emit)
      : emit(call);
  }

  /** Sends a request to the server's HTTP interface. The path is relative to the server's URL. */
  async request(path: string, options?: ServerRequestOptions): Promise<Response> {
    if (!this.config || !this.canUseServerConnection()) throw new Error('SyncSocket not initialized');
    return performServerRequest(this, this.config.endpoint, path, options);
  }

  private noteOutcome<Answer>(call: Promise<Answer>): Promise<Answer> {
    call.catch(() => {
      this.someCallFailed = true;
    });
    return call;
  }

  private async rotateInPlace(token: string): Promise<void> {
    const socket = this.currentSocket;
    try {
      const answer = await this.emitWithAck(AUTH_UPDATE_EVENT, { token }, AUTH_UPDATE_TIMEOUT_MS);
      const { ok, error } = AuthUpdateAnswerSchema.parse(answer);
      if (!ok) throw new Error(error);
    } catch (error) {
      if (this.currentSocket !== socket || this.config?.token !== token) return;
      frontendLog(`[apiSocket] in-place token update failed (${errorText(error)}); reconnecting`, 'warn');
      this.reopen();
    }
  }

  /** The auth layer may have renewed the token while the connection was down. */
  private refreshReconnectAuth(): void {
    const stored = TokenStorage.peekCredentials()?.accessToken;
    if (!this.config || !stored || stored === this.config.token) return;
    if (!sameTokenSubject(stored, this.config.token)) return;
    this.config.token = stored;
    frontendLog('[apiSocket] foreground reconnect adopted latest persisted token');
  }

  private async renewToken(reason: string): Promise<void> {
    const isOwned = this.captureConnection();
    try {
      const credentials = await forceRefresh();
      if (credentials && isOwned()) this.updateToken(credentials.accessToken);
    } catch (error) {
      if (!isOwned()) return;
      if (error instanceof AuthExpiredError) this.markAuthExpired(reason);
      else frontendLog(`[apiSocket] ${reason} token refresh failed: ${errorText(error)}`, 'warn');
    }
  }

  private reopen(): void {
    this.disconnect();
    this.connect();
  }

  private noteFailure(text: string): void {
    this.publishDetail({ lastError: text, lastErrorKind: classifySocketFailure(text) });
  }

  private updateStatus(status: SocketStatus): void {
    if (status !== this.currentStatus) {
      this.currentStatus = status;
      const endpoint = this.config?.endpoint ?? 'none';
      frontendLog(`[apiSocket] status=${status} endpoint=${endpoint}`, status === 'error' ? 'warn' : 'info');
      this.statusListeners.emit(status);
    }
    this.publishDetail(
      status === 'connected'
        ? { attempt: 0, nextRetryAt: null, lastError: null, lastErrorKind: null, downSince: null }
        : { downSince: this.detail.downSince ?? Date.now() },
    );
  }

  private publishDetail(changes: Partial<SocketConnectionDetail>): void {
    const detail = changeConnectionDetail(this.detail, {
      ...changes,
      status: this.currentStatus,
      enabled: this.canUseServerConnection() && (!this.intentionallyClosed || this.authExpired),
      authExpired: this.authExpired,
    });
    if (detail === this.detail) return;
    this.detail = detail;
    this.detailListeners.emit(detail);
  }
}

export const apiSocket = new ApiSocket();

installDaemonTransportHost(transportHost);

/** The socket library's errors name their cause only in their message. */
function connectionFailure(error: unknown): RpcError {
  return new RpcError(rpcErrorKind(error) ?? 'disconnected', errorText(error), { cause: error });
}
