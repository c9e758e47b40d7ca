/** Wakes a session once, however many calls find it asleep. */
import { elapsedSince } from './connectionDetail';

export const RECENT_WAKE_MS = 5_000;

export class SessionWakeGate {
  private readonly running = new Map<string, Promise<void>>();
  private readonly wokenAt = new Map<string, number>();

  constructor(private readonly now: () => number = Date.now) {}

  /** Completes at once for a session that has just been woken; fails when `doWake` fails, and remembers nothing then. */
  wake(sessionId: string, doWake: () => Promise<unknown>): Promise<void> {
    const running = this.running.get(sessionId);
    if (running) return running;
    const wokenAt = this.wokenAt.get(sessionId);
    if (wokenAt !== undefined && elapsedSince(wokenAt, this.now()) < RECENT_WAKE_MS) return Promise.resolve();
    const wakeAndNote = async () => {
      await doWake();
      this.wokenAt.set(sessionId, this.now());
    };
    const wake = wakeAndNote().finally(() => this.running.delete(sessionId));
    this.running.set(sessionId, wake);
    return wake;
  }

  /** Sessions can be woken again at once. A wake that is under way goes on. */
  clear(): void {
    this.wokenAt.clear();
  }
}

export const sessionWakeGate = new SessionWakeGate();
