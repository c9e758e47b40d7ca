/** Wakes a session once, however many calls find it asleep. */

import { elapsedSince } from '@/utils/clock';
import { InflightDedupe } from '@/utils/InflightDedupe';

export const RECENT_WAKE_MS = 5_000;

export class SessionWakeGate {
  private readonly running = new InflightDedupe<void>();
  private readonly wokenAt = new Map<string, number>();

  constructor(private readonly now: () => number = Date.now) {}

  /** Completes at once for a session that has just been woken; fails when `doWake` fails, and remembers nothing then. */
  wake(sessionId: string, doWake: () => Promise<unknown>): Promise<void> {
    const wokenAt = this.wokenAt.get(sessionId);
    const isAwake = wokenAt !== undefined && elapsedSince(wokenAt, this.now()) < RECENT_WAKE_MS;
    if (isAwake && !this.running.has(sessionId)) return Promise.resolve();
    return this.running.run(sessionId, async () => {
      await doWake();
      this.wokenAt.set(sessionId, this.now());
    });
  }

  /** Sessions can be woken again at once. A wake that is under way goes on. */
  clear(): void {
    this.wokenAt.clear();
  }
}

export const sessionWakeGate = new SessionWakeGate();
