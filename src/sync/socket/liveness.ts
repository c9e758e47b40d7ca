/**
 * Detects dead connections to the server and replaces them. A phone's connection can die without any event, so one that has
 * been silent for a while is pinged, and replaced when no answer comes. Where the client library has stopped reconnecting,
 * this class does it instead.
 */
import type { Socket } from 'socket.io-client';
import { isAppActive, watchAppState } from '@/platform/appState';
import { platformName } from '@/platform/runningApp';
import { elapsedSince, systemClock } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { pause } from '@/utils/pause';
import { RpcError } from '@/utils/rpcError';
import { frontendLog } from '@/utils/tauri';
import type { SocketStatus } from '../store/types';
import type { SocketConnectionDetail } from './connectionDetail';
import { MobileNetworkWatch } from './mobileNetwork';
import { socketGaveUp, socketRecoveryDelay } from './recoveryDelay';

export const SOCKET_HEARTBEAT_CHECK_MS = 10_000;
export const SOCKET_HEARTBEAT_STALE_MS = 35_000;
export const SOCKET_PROBE_TIMEOUT_MS = 3_000;
export const FOREGROUND_PROBE_TIMEOUT_MS = 3_000;
export const PUSH_OPEN_PROBE_TIMEOUT_MS = 1_500;
export const SOCKET_MANUAL_RECONNECT_COALESCE_MS = 1_500;

const PROVEN_RECENTLY_MS = 3_000;
const FROZEN_AFTER_AWAY_MS = 10_000;
const PREFLIGHT_TIMEOUT_MS = 8_000;
const PREFLIGHT_PROBE_TIMEOUT_MS = 1_500;
const CONNECT_WAIT_MS = 10_000;
const CONNECT_WAIT_MIN_MS = 1_000;
const CONNECT_POLL_MS = 120;

/** The socket client, as this class uses it. After the sign-in has ended, it has no socket. */
export type LivenessHost = {
  currentSocket(): Socket | null;
  connect(): void;
  isAuthExpired(): boolean;
  canUseServerConnection(): boolean;
  getConnectionDetail(): SocketConnectionDetail;
  publishDetail(changes: Partial<SocketConnectionDetail>): void;
  updateStatus(status: SocketStatus): void;
  /** Lets the next handshake present the newest stored token. */
  refreshReconnectAuth(): void;
  /** Gets a new token and connects with it; settles either way, and the socket may be another one then. */
  renewToken(reason: string): Promise<void>;
};

export class SocketLiveness {
  private lastTransportActivityAt = 0;
  /** Counts the transports of the current socket, so that the result of a probe isn't applied to a later transport. */
  private transportGeneration = 0;
  private foregroundProbe: Socket | null = null;
  private recoveryTimer: ReturnType<typeof setTimeout> | null = null;
  private recoveryAttempt = 0;
  /** The recovery that is under way. */
  private recovery: object | null = null;
  private lastRecoveryStartedAt = 0;
  private lastManualReconnectAt = 0;
  private mobileInactiveSince: number | null = null;
  private heartbeatTimer: ReturnType<typeof setInterval> | null = null;
  private readonly network = new MobileNetworkWatch({
    capture: () => {
      const socket = this.host.currentSocket();
      if (!socket?.connected) return null;
      const isSame = this.captureTransport(socket);
      return () => isSame() && socket.connected;
    },
    isBusy: () => this.recovery !== null || this.foregroundProbe !== null,
    isProven: () => this.transportProvenWithin(PROVEN_RECENTLY_MS),
    probe: (reason) => this.probeCurrentSocket(reason),
  });

  constructor(private readonly host: LivenessHost) {
    // Never unsubscribed, since the socket client lives as long as the app.
    watchAppState((active) => (active ? this.returnToForeground() : this.leaveForeground()));
  }

  startHeartbeatWatchdog(): void {
    this.heartbeatTimer ??= setInterval(() => this.checkHeartbeat(), SOCKET_HEARTBEAT_CHECK_MS);
  }

  /** Ends everything that was begun for a socket that is being closed. */
  stop(): void {
    this.clearRecoveryTimer();
    if (this.heartbeatTimer !== null) clearInterval(this.heartbeatTimer);
    this.heartbeatTimer = null;
    this.foregroundProbe = null;
    this.recovery = null;
    this.lastManualReconnectAt = 0;
    this.network.forget();
  }

  noteConnected(): void {
    this.recoveryAttempt = 0;
    this.lastManualReconnectAt = 0;
    this.noteTransportActivity();
    this.clearRecoveryTimer();
    void this.network.checkMobileNetworkSwitch();
  }

  noteReconnectAttempt(attempt: number): void {
    this.host.refreshReconnectAuth();
    this.transportGeneration += 1;
    this.host.publishDetail({ attempt: Math.max(this.recoveryAttempt, attempt) });
    this.host.updateStatus('connecting');
  }

  noteTransportActivity(): void {
    this.lastTransportActivityAt = Date.now();
  }

  transportProvenWithin(ms: number): boolean {
    return elapsedSince(this.lastTransportActivityAt) < ms;
  }

  /** Reconnects, or probes the connection, without waiting. Repeated taps of the user count once. */
  reconnectNow(reason = 'manual'): void {
    if (!this.canConnect()) return;
    if (reason === 'manual') {
      if (elapsedSince(this.lastManualReconnectAt) < SOCKET_MANUAL_RECONNECT_COALESCE_MS) return;
      this.lastManualReconnectAt = Date.now();
    }
    if (this.host.currentSocket()?.connected) this.probeCurrentSocket(reason);
    else this.recoverNow(reason);
  }

  /** A cheap check after an outside hint. It leaves a reconnection that is under way alone. */
  verifyTransport(reason: string): void {
    if (!this.canConnect()) return;
    const socket = this.host.currentSocket();
    if (!socket) this.host.connect();
    else if (!socket.connected) this.recoverIfGivenUp(reason);
    else if (!this.transportProvenWithin(PROVEN_RECENTLY_MS)) {
      this.probeCurrentSocket(reason, PUSH_OPEN_PROBE_TIMEOUT_MS);
    }
  }

  /** Completes when the connection is proven to work, for a call that can't wait for a dead one to be noticed. */
  async ensureTransport(reason: string, timeoutMs = PREFLIGHT_TIMEOUT_MS): Promise<void> {
    const deadline = systemClock.now() + timeoutMs;
    const waitForSocket = () =>
      this.waitForSocketConnected(Math.max(CONNECT_WAIT_MIN_MS, deadline - systemClock.now()));

    while (
      !this.host.isAuthExpired() &&
      !this.host.canUseServerConnection() &&
      systemClock.now() < deadline
    ) {
      await pause(CONNECT_POLL_MS);
    }
    if (!this.canConnect()) return;
    await waitForSocket();
    const socket = this.host.currentSocket();
    if (!socket || this.transportProvenWithin(PROVEN_RECENTLY_MS)) return;

    const isSame = this.captureTransport(socket);
    try {
      await ping(socket, PREFLIGHT_PROBE_TIMEOUT_MS);
      this.noteTransportActivity();
    } catch (error) {
      if (this.host.currentSocket() !== socket) return;
      if (isSame()) {
        const failure = `preflight probe failed (${errorText(error)})`;
        this.rebuildTransport(socket, `${reason} ${failure}; replacing transport`);
      }
      await waitForSocket();
    }
  }

  async waitForSocketConnected(timeoutMs = CONNECT_WAIT_MS): Promise<void> {
    if (!this.host.isAuthExpired() && !this.host.canUseServerConnection()) {
      throw new RpcError('unsent', 'Server unavailable');
    }
    const deadline = systemClock.now() + timeoutMs;
    while (!this.host.currentSocket()?.connected) {
      if (this.host.isAuthExpired()) throw new Error('Authentication expired');
      if (!this.host.currentSocket()) this.host.connect();
      else if (this.mayRecoverForCaller()) void this.runRecovery('rpc-wait');
      if (systemClock.now() >= deadline) throw new RpcError('unsent', 'Socket not connected');
      await pause(CONNECT_POLL_MS);
    }
  }

  /** Opens a new transport for the same socket object, which keeps its listeners. */
  rebuildTransport(socket: Socket, reason: string): void {
    if (this.host.currentSocket() !== socket) return;
    this.transportGeneration += 1;
    this.host.refreshReconnectAuth();
    frontendLog(`[apiSocket] ${reason}`);
    socket.disconnect().connect();
    this.host.updateStatus('connecting');
  }

  scheduleRecoveryIfGivenUp(reason: string): void {
    if (this.recoveryTimer !== null || this.recovery !== null || !this.canConnect()) return;
    if (!socketGaveUp(this.host.currentSocket())) return;
    const delayMs = socketRecoveryDelay(this.recoveryAttempt);
    frontendLog(
      `[apiSocket] socket.io gave up (${reason}); retry #${this.recoveryAttempt + 1} in ${delayMs}ms`,
      'warn',
    );
    this.recoveryTimer = setTimeout(() => this.recoverNow('scheduled'), delayMs);
    this.host.publishDetail({ nextRetryAt: Date.now() + delayMs });
  }

  private clearRecoveryTimer(): void {
    if (this.recoveryTimer === null) return;
    clearTimeout(this.recoveryTimer);
    this.recoveryTimer = null;
    this.host.publishDetail({ nextRetryAt: null });
  }

  private recoverNow(reason: string): void {
    this.clearRecoveryTimer();
    void this.runRecovery(reason);
  }

  private recoverIfGivenUp(reason: string): void {
    if (socketGaveUp(this.host.currentSocket())) this.recoverNow(reason);
  }

  private async runRecovery(reason: string): Promise<void> {
    const socket = this.host.currentSocket();
    if (this.recovery || !this.canConnect() || socket?.connected) return;
    const recovery = {};
    this.recovery = recovery;
    this.lastRecoveryStartedAt = Date.now();
    this.recoveryAttempt += 1;
    this.host.publishDetail({ attempt: this.recoveryAttempt });
    try {
      if (!socket) {
        this.host.connect();
        return;
      }
      if (this.host.getConnectionDetail().lastErrorKind === 'auth') {
        this.host.updateStatus('connecting');
        await this.host.renewToken('recovery');
      }
      if (!socket.connected) {
        this.rebuildTransport(socket, `recovery (${reason}) attempt ${this.recoveryAttempt}`);
      }
    } finally {
      if (this.recovery === recovery) this.recovery = null;
    }
  }

  /**
   * Whether a waiting call may start a recovery: only if nothing else reconnects the socket, and no sooner than the backoff
   * allows.
   */
  private mayRecoverForCaller(): boolean {
    return (
      socketGaveUp(this.host.currentSocket()) &&
      this.recoveryTimer === null &&
      elapsedSince(this.lastRecoveryStartedAt) >= socketRecoveryDelay(this.recoveryAttempt, 0)
    );
  }

  private probeCurrentSocket(reason: string, timeoutMs = SOCKET_PROBE_TIMEOUT_MS): void {
    const socket = this.host.currentSocket();
    if (socket && this.foregroundProbe !== socket) void this.probeTransport(socket, reason, timeoutMs);
  }

  private async probeTransport(socket: Socket, reason: string, timeoutMs: number): Promise<void> {
    this.foregroundProbe = socket;
    const isSame = this.captureTransport(socket);
    const failure = await ping(socket, timeoutMs).then(
      () => (socket.connected ? null : 'disconnected during probe'),
      errorText,
    );
    if (this.foregroundProbe === socket) this.foregroundProbe = null;
    if (!isSame()) return;
    if (failure !== null) {
      this.rebuildTransport(socket, `${reason} probe failed (${failure}); replacing transport`);
      return;
    }
    this.noteTransportActivity();
    frontendLog(`[apiSocket] ${reason} probe ok; keeping transport`);
  }

  private checkHeartbeat(): void {
    if (!isAppActive()) return;
    void this.network.checkMobileNetworkSwitch();
    if (this.host.currentSocket()?.connected && !this.transportProvenWithin(SOCKET_HEARTBEAT_STALE_MS)) {
      this.probeCurrentSocket('heartbeat');
    }
  }

  private leaveForeground(): void {
    this.mobileInactiveSince ??= Date.now();
  }

  private returnToForeground(): void {
    const awaySince = this.mobileInactiveSince;
    this.mobileInactiveSince = null;
    if (awaySince === null || !this.canConnect()) return;
    const socket = this.host.currentSocket();
    if (!socket) {
      this.host.connect();
    } else if (!socket.connected) {
      frontendLog('[apiSocket] foreground found disconnected transport; reconnecting');
      this.recoverNow('foreground');
    } else if (elapsedSince(awaySince) >= FROZEN_AFTER_AWAY_MS) {
      if (this.mayHaveStayedAlive()) {
        this.probeCurrentSocket('foreground', FOREGROUND_PROBE_TIMEOUT_MS);
      } else {
        this.rebuildTransport(socket, 'foreground replacing possibly frozen transport');
      }
    }
  }

  /**
   * A hidden page goes on listening, while an iPhone freezes the app. A new connection in place of a working one would break
   * off the calls that are under way.
   */
  private mayHaveStayedAlive(): boolean {
    const platform = platformName();
    return (
      platform === 'android' || (platform === 'web' && this.transportProvenWithin(SOCKET_HEARTBEAT_STALE_MS))
    );
  }

  private canConnect(): boolean {
    return !this.host.isAuthExpired() && this.host.canUseServerConnection();
  }

  /** Returns a function that checks whether this socket is still the current one, on the same transport. */
  private captureTransport(socket: Socket): () => boolean {
    const generation = this.transportGeneration;
    return () => this.host.currentSocket() === socket && this.transportGeneration === generation;
  }
}

/** Any acknowledgement proves that the connection works. */
async function ping(socket: Socket, timeoutMs: number): Promise<void> {
  await socket.timeout(timeoutMs).emitWithAck('ping', {});
}
