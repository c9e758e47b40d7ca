/**
 * Batches the heartbeats of sessions, most of which bring nothing new. The end of a turn is delayed for a while, since
 * agents seem to stop between two steps.
 */
import { type Clock, systemClock } from '@/utils/clock';

export type ActivityUpdate = {
  type: 'activity';
  /** The session's id. */
  id: string;
  active: boolean;
  activeAt: number;
  thinking: boolean;
  thinkingStatus?: string | null;
  backgroundRunCount?: number;
};

/** A heartbeat that is this much newer than the last emitted one is emitted at once. */
const ACTIVITY_JUMP_MS = 60_000;

export class ActivityUpdateAccumulator {
  /** In milliseconds. */
  static readonly THINKING_OFF_DELAY = 3000;

  private readonly pendingUpdates = new Map<string, ActivityUpdate>();
  private readonly lastEmittedStates = new Map<string, ActivityUpdate>();
  /** For each session whose turn seems to have ended, the function that cancels its timer. */
  private readonly thinkingOffTimers = new Map<string, () => void>();
  private cancelDebounce: (() => void) | null = null;

  /** @param flushHandler receives the newest update of each session, in the order in which the sessions were added */
  constructor(
    private readonly flushHandler: (batch: ReadonlyMap<string, ActivityUpdate>) => void,
    private readonly debounceDelay = 500,
    private readonly clock: Pick<Clock, 'after'> = systemClock,
  ) {}

  addUpdate(update: ActivityUpdate): void {
    const emitted = this.lastEmittedStates.get(update.id);
    this.pendingUpdates.set(update.id, update);
    if (update.thinking) this.stopThinkingOffTimer(update.id);

    if (emitted?.thinking && !update.thinking) {
      this.startThinkingOffTimer(update.id);
    } else if (!emitted || needsImmediateFlush(emitted, update)) {
      this.stopDebounce();
      this.flushPendingUpdates();
    } else {
      this.cancelDebounce ??= this.clock.after(this.debounceDelay, () => {
        this.cancelDebounce = null;
        this.flushPendingUpdates();
      });
    }
  }

  flushPendingUpdates(): void {
    if (this.pendingUpdates.size === 0) return;
    const batch = new Map(this.pendingUpdates);
    this.flushHandler(batch);
    for (const [id, update] of batch) {
      const backgroundRunCount =
        update.backgroundRunCount ?? this.lastEmittedStates.get(id)?.backgroundRunCount;
      this.lastEmittedStates.set(id, { ...update, backgroundRunCount });
    }
    this.pendingUpdates.clear();
  }

  /** Emits all pending updates at once. */
  flush(): void {
    this.stopTimers();
    this.flushPendingUpdates();
  }

  cancel(): void {
    this.stopTimers();
    this.pendingUpdates.clear();
  }

  reset(): void {
    this.cancel();
    this.lastEmittedStates.clear();
  }

  private startThinkingOffTimer(sessionId: string): void {
    if (this.thinkingOffTimers.has(sessionId)) return;
    const cancel = this.clock.after(ActivityUpdateAccumulator.THINKING_OFF_DELAY, () => {
      this.thinkingOffTimers.delete(sessionId);
      if (this.pendingUpdates.has(sessionId)) this.flushPendingUpdates();
    });
    this.thinkingOffTimers.set(sessionId, cancel);
  }

  private stopThinkingOffTimer(sessionId: string): void {
    this.thinkingOffTimers.get(sessionId)?.();
    this.thinkingOffTimers.delete(sessionId);
  }

  private stopDebounce(): void {
    this.cancelDebounce?.();
    this.cancelDebounce = null;
  }

  private stopTimers(): void {
    this.stopDebounce();
    for (const sessionId of [...this.thinkingOffTimers.keys()]) this.stopThinkingOffTimer(sessionId);
  }
}

function needsImmediateFlush(emitted: ActivityUpdate, update: ActivityUpdate): boolean {
  return (
    update.active !== emitted.active ||
    update.thinking !== emitted.thinking ||
    update.thinkingStatus !== emitted.thinkingStatus ||
    (update.backgroundRunCount !== undefined && update.backgroundRunCount !== emitted.backgroundRunCount) ||
    update.activeAt - emitted.activeAt > ACTIVITY_JUMP_MS
  );
}
