/** Starts a machine's remote control, starts it again when the connection is lost, and ends it. */
import { createStore } from 'zustand/vanilla';
import { watchAppState } from '@/platform/appState';
import {
  type RemoteControlSession,
  type RemoteControlStartOptions,
  remoteControlStart,
  remoteControlStop,
} from '@/sync/ops/remoteControl';
import { failureText } from '@/utils/errorText';
import { RemoteConnection, type RemoteLinkState } from './RemoteConnection';

const MAX_RECONNECT_ATTEMPTS = 5;
const LONGEST_DELAY_MS = 8000;

type RemoteSessionState = {
  /** What the last successful start gave. */
  session: RemoteControlSession | null;
  startError: string | null;
  /** No further start comes by itself. */
  gaveUp: boolean;
};

/** Null once there have been enough attempts; the first is 0. */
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
  /** Starts that came by themselves since the connection last stood. */
  private attempt = 0;
  private starts = 0;
  private userEnded = false;
  private isShown = false;
  private restartTimer: ReturnType<typeof setTimeout> | null = null;

  constructor(
    private readonly machineId: string,
    private readonly options: RemoteControlStartOptions,
  ) {}

  /** Gives what leaves the room. The machine's session stays open unless the user has ended it. */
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
   * Starts may overlap: the session that comes last counts. A failure counts only while no later start could do better,
   * since it takes the place of the picture.
   */
  readonly start = (): void => {
    const start = ++this.starts;
    this.store.setState({ startError: null });
    remoteControlStart(this.machineId, this.options).then(
      (session) => {
        // The end was asked for before this session had an id by which to end it.
        if (this.userEnded) void this.stop(session.sessionId);
        if (this.userEnded || !this.isShown) return;
        this.store.setState({ session, startError: null });
        this.connection.open(session.livekitUrl, session.viewerToken);
      },
      (error) => {
        if (start === this.starts) this.store.setState({ startError: failureText(error) });
      },
    );
  };

  /** On the user's word, or when the app comes back to the front. */
  readonly restart = (): void => {
    this.cancelRestart();
    this.attempt = 0;
    this.store.setState({ gaveUp: false });
    this.start();
    this.scheduleRestart();
  };

  /** False when the end was asked for before. */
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
      // The session ends by itself when its time is up.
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

  /** The next delay counts from the start before it, whether or not that was answered. */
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
