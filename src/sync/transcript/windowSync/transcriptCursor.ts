/** Tracks up to which revision the client has a transcript, and decides when to pull what follows. */
import type { SessionMessages } from '../../store/types';

export const PULL_FAILURE_BACKOFF_MS = 2000;
export const PULL_BACKOFF_MAX_MS = 30_000;

/** A revision is the sequence number of a transcript's newest entry. */
export type TranscriptCursorState = {
  /** The client has the transcript up to this revision; null until a page has brought one, and after a reset. */
  cursor: number | null;
  /** The highest revision that is known to exist. */
  knownRev: number;
  inflight: boolean;
  /** The next pull is due even if nothing newer is known. */
  verify: boolean;
  /** `verify` was set when the running pull started. */
  verifyInflight: boolean;
};

export const EMPTY_CURSOR: TranscriptCursorState = {
  cursor: null,
  knownRev: 0,
  inflight: false,
  verify: false,
  verifyInflight: false,
};

export type TranscriptCursorEvent =
  | { kind: 'hint'; rev: number }
  | { kind: 'catch-up' }
  | { kind: 'visibility' }
  | { kind: 'pull-started' }
  /** A reset says that the machine's ledger no longer matches the cursor. */
  | { kind: 'pull-result'; rev: number | null; reset: boolean }
  | { kind: 'pull-failed' }
  | { kind: 'page-loaded'; rev: number | null }
  /** A page of this revision has replaced everything that the client had. */
  | { kind: 'window-replaced'; rev: number };

export type TranscriptPull = { kind: 'pull-page' } | { kind: 'pull-delta'; afterSeq: number };
type TranscriptCursorEffect = { kind: 'none' } | TranscriptPull;

export type TranscriptCursorStep = { nextState: TranscriptCursorState; effect: TranscriptCursorEffect };

export function reduceTranscriptCursor(
  state: TranscriptCursorState,
  event: TranscriptCursorEvent,
  isOpen: boolean,
): TranscriptCursorStep {
  const nextState = reduce(state, event);
  return { nextState, effect: isOpen ? duePull(nextState) : { kind: 'none' } };
}

function reduce(state: TranscriptCursorState, event: TranscriptCursorEvent): TranscriptCursorState {
  switch (event.kind) {
    case 'hint':
      return { ...state, knownRev: Math.max(state.knownRev, event.rev) };
    case 'catch-up':
      return { ...state, verify: true };
    case 'visibility':
      return state;
    case 'pull-started':
      return { ...state, inflight: true, verify: false, verifyInflight: state.verify };
    case 'pull-result': {
      const ended = { ...state, inflight: false, verifyInflight: false };
      // Revisions of the ledger that is gone may be higher than this one will ever be; a page is due all the same.
      return event.reset
        ? { ...ended, cursor: null, knownRev: event.rev ?? 0, verify: true }
        : reach(ended, event.rev);
    }
    case 'pull-failed':
      return {
        ...state,
        inflight: false,
        verify: state.verify || state.verifyInflight,
        verifyInflight: false,
      };
    case 'page-loaded':
      return reach(state, event.rev);
    case 'window-replaced':
      // What was pulled while the page was on its way was lost with the window.
      return event.rev < (state.cursor ?? 0)
        ? { ...state, cursor: event.rev, knownRev: event.rev, verify: true }
        : reach(state, event.rev);
  }
}

function reach(state: TranscriptCursorState, rev: number | null): TranscriptCursorState {
  return rev === null
    ? state
    : { ...state, cursor: Math.max(state.cursor ?? 0, rev), knownRev: Math.max(state.knownRev, rev) };
}

function duePull({ cursor, knownRev, inflight, verify }: TranscriptCursorState): TranscriptCursorEffect {
  const isBehind = knownRev > (cursor ?? 0);
  if (inflight || !(isBehind || verify)) return { kind: 'none' };
  return cursor === null ? { kind: 'pull-page' } : { kind: 'pull-delta', afterSeq: cursor };
}

/** The first unproductive attempt may be followed at once. */
export function unproductiveBackoffMs(streak: number): number {
  return streak <= 1 ? 0 : failureBackoffMs(streak - 1);
}

export function failureBackoffMs(failures: number): number {
  return Math.min(PULL_FAILURE_BACKOFF_MS * 2 ** (failures - 1), PULL_BACKOFF_MAX_MS);
}

type ResidentTail = Pick<
  SessionMessages,
  'isLoaded' | 'relayError' | 'isCachePlaceholder' | 'hasNewerMessages'
>;

/** Whether a resident transcript needs only what follows its cursor, and no new page. */
export function cursorCanContinue(
  messages: ResidentTail | undefined,
  cursor: number | null,
  mode: 'open' | 'reconcile',
): boolean {
  if (cursor === null || !messages?.isLoaded || messages.relayError || messages.isCachePlaceholder) {
    return false;
  }
  return mode === 'reconcile' || !messages.hasNewerMessages;
}
