/** Starts a machine's remote control, restarts it when the connection is lost, and ends it. */
import { createStore } from 'zustand/vanilla';
import { watchAppState } from '@/platform/appState';
import {
  type RemoteControlSession,
  type RemoteControlStartOptions,
  remoteControlStart,
  remoteControlStop,
} from '@/sync/ops/remoteControl';
import { asError } from '@/utils/errorText';
import { UnansweredChange } from '@/utils/rpcError';
import { RemoteConnection, type RemoteLinkState } from './RemoteConnection';

const MAX_RECONNECT_ATTEMPTS = 5;
const LONGEST_DELAY_MS = 8000;

type RemoteSessionState = {
  /** The result of the last successful start. */
  session: RemoteControlSession | null;
  startError: Error | null;
  /** True after the last automatic restart. */
  gaveUp: boolean;
};

/** The delay before an automatic restart, whose numbers begin at 0. Null when there were enough. */
export function reconnectDelayMs(attempt: number): number | null {
  return attempt >= MAX_RECONNECT_ATTEMPTS ? null : Math.min(LONGEST_DELAY_MS, 1000 * 2 ** attempt);
}

const isLinkLost = ({ state, ended }: Pick<RemoteLinkState, 'state' | 'ended'>) =>
  ended || state === 'disconnected';

export class RemoteSession {
  readonly store = createStore<RemoteSessionState>(() => ({
    session: null,
    startError: null,
    gaveUp: false,
  }));
  readonly connection = new RemoteConnection();
  /** The number of automatic restarts since the connection was last established. */
  private attempt = 0;
  private starts = 0;
  private userEnded = false;
  private isShown = false;
  private restartTimer: ReturnType<typeof setTimeout> | null = null;

  constructor(
    private readonly machineId: string,
    private readonly options: RemoteControlStartOptions,
  ) {}

  /** Returns the function that leaves the room. The machine's session stays open unless the user has ended it. */
  begin(): () => void {
    this.isShown = true;
    const unwatchLink = this.connection.store.subscribe((link) => this.follow(link));
    const unwatchApp = watchAppState((active) => {
      if (active && !this.userEnded && this.isLost()) this.restart();
    });
    this.start();
    return () => {
      this.isShown = false;
      unwatchLink();
      unwatchApp();
      this.cancelRestart();
      this.connection.close();
    };
  }

  /**
   * Starts may overlap, and the last session to arrive counts. A failure replaces the picture, so it only counts when
   * no later start may still succeed.
   */
  readonly start = (): void => {
    const start = ++this.starts;
    this.store.setState({ startError: null });
    remoteControlStart(this.machineId, this.options).then(
      (session) => {
        // The user ended this session before it had an id.
        if (this.userEnded) void this.stop(session.sessionId);
        if (this.userEnded || !this.isShown) return;
        this.store.setState({ session, startError: null });
        this.connection.open(session.livekitUrl, session.viewerToken);
      },
      async (error: unknown) => {
        let failure = error;
        if (error instanceof UnansweredChange && start === this.starts) {
          // The machine may show its screen in a room that nobody knows. Once that is closed, the start has just failed.
          await this.stop(undefined);
          failure = error.cause ?? error;
        }
        if (start === this.starts) this.store.setState({ startError: asError(failure) });
      },
    );
  };

  /** Called when the user retries, or when the app returns to the foreground. */
  readonly restart = (): void => {
    this.cancelRestart();
    this.attempt = 0;
    this.store.setState({ gaveUp: false });
    this.start();
    this.scheduleRestart();
  };

  /** Returns false when the session was already ended. */
  end(): boolean {
    if (this.userEnded) return false;
    this.userEnded = true;
    this.cancelRestart();
    void this.stop(this.store.getState().session?.sessionId);
    return true;
  }

  private async stop(sessionId: string | undefined): Promise<void> {
    try {
      await remoteControlStop(this.machineId, sessionId);
    } catch {
      // The machine ends the session by itself after a timeout.
    }
  }

  private isLost(): boolean {
    return this.store.getState().session !== null && isLinkLost(this.connection.store.getState());
  }

  private follow(link: RemoteLinkState): void {
    if (isLinkLost(link)) {
      this.scheduleRestart();
      return;
    }
    this.cancelRestart();
    if (link.state !== 'connected') return;
    this.attempt = 0;
    if (this.store.getState().gaveUp) this.store.setState({ gaveUp: false });
  }

  /** The next delay begins with the previous start, even if that is still unanswered. */
  private scheduleRestart(): void {
    if (this.restartTimer || this.userEnded || this.store.getState().gaveUp || !this.isLost()) return;
    const delayMs = reconnectDelayMs(this.attempt);
    if (delayMs === null) {
      this.store.setState({ gaveUp: true });
      return;
    }
    this.restartTimer = setTimeout(() => {
      this.restartTimer = null;
      this.attempt++;
      this.start();
      this.scheduleRestart();
    }, delayMs);
  }

  private cancelRestart(): void {
    if (this.restartTimer) clearTimeout(this.restartTimer);
    this.restartTimer = null;
  }
}
