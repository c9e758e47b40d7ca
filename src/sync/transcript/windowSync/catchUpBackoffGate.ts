/** Slows down the catch-ups of a session that keep failing, or keep coming back empty although there is more. */
import { pause } from '@/utils/pause';
import { unproductiveBackoffMs } from './transcriptCursor';

export const defaultCatchUpSleep = (ms: number): Promise<void> => pause(ms);

export class CatchUpBackoffGate {
  /** Unproductive catch-ups in a row. */
  private readonly streaks = new Map<string, number>();

  constructor(private readonly sleep = defaultCatchUpSleep) {}

  /** Resolves to the milliseconds waited. */
  async beforeAttempt(sessionId: string): Promise<number> {
    const waitMs = unproductiveBackoffMs(this.streak(sessionId));
    if (waitMs > 0) await this.sleep(waitMs);
    return waitMs;
  }

  record(sessionId: string, productive: boolean): void {
    if (productive) this.forget(sessionId);
    else this.streaks.set(sessionId, this.streak(sessionId) + 1);
  }

  streak(sessionId: string): number {
    return this.streaks.get(sessionId) ?? 0;
  }

  forget(sessionId: string): void {
    this.streaks.delete(sessionId);
  }
}
