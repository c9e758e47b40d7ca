/** Keeps the transcript cursors of all sessions, and pulls what an open transcript lacks. */
import {
  EMPTY_CURSOR,
  failureBackoffMs,
  reduceTranscriptCursor,
  type TranscriptCursorEvent,
  type TranscriptCursorState,
  type TranscriptPull,
  unproductiveBackoffMs,
} from './transcriptCursor';

export type TranscriptCursorPorts = {
  pullDelta(sessionId: string, afterSeq: number): Promise<{ rev: number | null; reset: boolean }>;
  pullPage(sessionId: string): Promise<{ rev: number | null }>;
  /** The session's transcript is on screen. */
  isOpen(sessionId: string): boolean;
  /** The session's machine can send what follows a revision. */
  supported(sessionId: string): boolean;
};

/** Schedules a function, and returns the function that cancels it. */
type ScheduleOnce = (run: () => void, delayMs: number) => () => void;

const scheduleByTimer: ScheduleOnce = (run, delayMs) => {
  const timer = setTimeout(run, delayMs);
  return () => clearTimeout(timer);
};

/** The cursor of one session, from its first event until it is forgotten. */
type SessionCursor = {
  readonly sessionId: string;
  state: TranscriptCursorState;
  /** Survives resets: only what lies beyond it is progress. */
  bestCursor: number;
  unproductivePulls: number;
  failedPulls: number;
  /** Ends the pause before the next pull. */
  endBackoff: (() => void) | null;
};

export class TranscriptCursorRuntime {
  private readonly cursors = new Map<string, SessionCursor>();

  constructor(
    private readonly io: TranscriptCursorPorts,
    private readonly schedule = scheduleByTimer,
  ) {}

  state(sessionId: string): TranscriptCursorState {
    return this.cursors.get(sessionId)?.state ?? EMPTY_CURSOR;
  }

  hint(sessionId: string, rev: number): void {
    if (Number.isFinite(rev) && this.io.supported(sessionId)) this.dispatch(sessionId, { kind: 'hint', rev });
  }

  /** Returns true if the cursor brings the session up to date, so that nothing needs to be reloaded. */
  catchUp(sessionId: string): boolean {
    if (!this.io.supported(sessionId)) return false;
    this.dispatch(sessionId, { kind: 'catch-up' });
    return true;
  }

  pageLoaded(sessionId: string, rev: number | null): void {
    if (rev !== null) this.dispatch(sessionId, { kind: 'page-loaded', rev });
  }

  /** Unlike `pageLoaded`, this may move the cursor back. */
  windowReplaced(sessionId: string, rev: number | null): void {
    if (rev === null) return;
    this.dispatch(sessionId, { kind: this.io.supported(sessionId) ? 'window-replaced' : 'page-loaded', rev });
  }

  visibility(sessionId: string): void {
    if (this.io.supported(sessionId)) this.dispatch(sessionId, { kind: 'visibility' });
  }

  /** Pulls that failed on the lost connection don't have to wait any longer. */
  transportRecovered(): void {
    const waiting = [...this.cursors.values()].filter(
      (session) => session.endBackoff || session.failedPulls > 0,
    );
    for (const session of waiting) {
      session.endBackoff?.();
      session.endBackoff = null;
      session.failedPulls = 0;
    }
    for (const { sessionId } of waiting) this.visibility(sessionId);
  }

  forget(sessionId: string): void {
    this.cursors.get(sessionId)?.endBackoff?.();
    this.cursors.delete(sessionId);
  }

  private dispatch(sessionId: string, event: TranscriptCursorEvent): void {
    let session = this.cursors.get(sessionId);
    if (!session) {
      session = {
        sessionId,
        state: EMPTY_CURSOR,
        bestCursor: Number.NEGATIVE_INFINITY,
        unproductivePulls: 0,
        failedPulls: 0,
        endBackoff: null,
      };
      this.cursors.set(sessionId, session);
    }
    this.step(session, event);
  }

  private step(session: SessionCursor, event: TranscriptCursorEvent): void {
    const { nextState, effect } = reduceTranscriptCursor(
      session.state,
      event,
      this.io.isOpen(session.sessionId),
    );
    session.state = nextState;
    const { cursor } = nextState;
    const hasAdvanced = cursor !== null && cursor > session.bestCursor;
    if (hasAdvanced) {
      session.bestCursor = cursor;
      session.unproductivePulls = 0;
    }
    if (event.kind === 'pull-failed') session.failedPulls++;
    if (event.kind === 'pull-result') session.failedPulls = 0;
    if (effect.kind === 'none') return;

    let backoffMs = 0;
    if (event.kind === 'pull-failed') {
      backoffMs = failureBackoffMs(session.failedPulls);
    } else if (event.kind === 'pull-result' && !hasAdvanced) {
      session.unproductivePulls++;
      backoffMs = unproductiveBackoffMs(session.unproductivePulls);
    }
    if (backoffMs > 0) this.backOff(session, backoffMs);
    else if (!session.endBackoff) void this.pull(session, effect);
  }

  /** A pause that has begun is neither shortened nor lengthened. */
  private backOff(session: SessionCursor, delayMs: number): void {
    session.endBackoff ??= this.schedule(() => {
      session.endBackoff = null;
      this.step(session, { kind: 'visibility' });
    }, delayMs);
  }

  private async pull(session: SessionCursor, pull: TranscriptPull): Promise<void> {
    this.step(session, { kind: 'pull-started' });
    const outcome = await this.outcomeOf(session.sessionId, pull);
    // Whoever forgot the session dropped its transcript too, so that there is nothing to continue.
    if (this.cursors.get(session.sessionId) === session) this.step(session, outcome);
  }

  private async outcomeOf(sessionId: string, pull: TranscriptPull): Promise<TranscriptCursorEvent> {
    try {
      if (pull.kind === 'pull-page') {
        const { rev } = await this.io.pullPage(sessionId);
        return { kind: 'pull-result', rev, reset: false };
      }
      const { rev, reset } = await this.io.pullDelta(sessionId, pull.afterSeq);
      return { kind: 'pull-result', rev, reset };
    } catch {
      // The next attempt follows after a pause.
      return { kind: 'pull-failed' };
    }
  }
}
