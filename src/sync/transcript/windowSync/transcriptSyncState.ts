/** The state of one session's transcript window, with its events and effects. */
import type { PersistedRow } from '../records/persistedRows';
import { SeqList } from './seqList';

export const DEFAULT_TRANSCRIPT_BYTE_BUDGET = 131_072;
/** Visible units that one fetch of a window requests. */
export const DEFAULT_FIRST_PAINT_TARGET_UNITS = 20;

/** A sealed transcript never grows. */
export type TranscriptMutability = 'active_tail' | 'sealed';

type TranscriptSyncPhase =
  | 'closed'
  /** An open fetch is on its way, or has failed. */
  | 'opening'
  | 'first_painted'
  /** A sealed transcript that was opened without a fetch of its own. */
  | 'sealed_cold';

/**
 * Sequence numbers are places in the machine's ledger of the transcript, and its head is the highest of them. When the
 * ledger is rewritten it gets another epoch, whose numbers can't be compared with the earlier ones.
 */
export type TranscriptSyncState = {
  mutability: TranscriptMutability;
  phase: TranscriptSyncPhase;
  /** Answers to fetches of another generation are dropped. */
  generation: number;
  ledgerEpoch: number;
  windowSeqs: SeqList;
  /** Where the next older page ends; null when there is none. */
  nextBeforeSeq: number | null;
  /** There are entries beyond the window's newer end that it doesn't follow. */
  hasNewer: boolean;
  /** The highest head that is known to exist. */
  knownHeadSeq: number;
  /** The head up to which the window is known to be complete. */
  verifiedHeadSeq: number;
  liveSubscribed: boolean;
  pinned: boolean;
  /** Open pages received since the last open. */
  openRtts: number;
  pageInFlightGen: number | null;
  pageInFlightIsOpen: boolean;
  catchUpInFlightGen: number | null;
  /** The head that was known when the last catch-up was requested. */
  catchUpKnownHeadSeq: number;
  /** The next catch-up is due even if the window looks complete. */
  catchUpPendingVerify: boolean;
  /** Entries that the user wants to see in full. */
  expandedIds: readonly string[];
  hydratedIds: readonly string[];
  hydratingIds: readonly string[];
};

export function createInitialTranscriptSyncState(
  mutability: TranscriptMutability = 'active_tail',
): TranscriptSyncState {
  return {
    mutability,
    phase: 'closed',
    generation: 0,
    ledgerEpoch: 0,
    windowSeqs: SeqList.of([]),
    nextBeforeSeq: null,
    hasNewer: false,
    knownHeadSeq: 0,
    verifiedHeadSeq: 0,
    liveSubscribed: false,
    pinned: false,
    openRtts: 0,
    pageInFlightGen: null,
    pageInFlightIsOpen: false,
    catchUpInFlightGen: null,
    catchUpKnownHeadSeq: 0,
    catchUpPendingVerify: false,
    expandedIds: [],
    hydratedIds: [],
    hydratingIds: [],
  };
}

/** A stored row in the window. One whose payload mode is "full_heavy" is never added. */
export type TranscriptWindowEntry = PersistedRow & { seq: number; payloadMode?: string };

/** How much one fetch of a window may bring. */
export type TranscriptWindowSize = { byteBudget?: number; targetUnits?: number };

/** What a machine answers to the fetch of a window. */
export type TranscriptWindowPage = {
  ledgerEpoch: number;
  /** The expected epoch is gone, and this is a fresh window of the new one. */
  epochReset: boolean;
  entries: readonly TranscriptWindowEntry[];
  nextBeforeSeq: number | null;
  headSeq: number;
};

export type TranscriptCatchUp = TranscriptWindowPage & { hasMoreNewer: boolean };

export type TranscriptSyncEvent =
  | { kind: 'set-mutability'; mutability: TranscriptMutability }
  | { kind: 'pin-memory'; pinned: boolean }
  | ({ kind: 'open-viewport' } & TranscriptWindowSize)
  | { kind: 'close-viewport' }
  | ({ kind: 'scroll-load-older' } & TranscriptWindowSize)
  | ({
      kind: 'page-response';
      generation: number;
      beforeSeq?: number | null;
      isOpen: boolean;
    } & TranscriptWindowPage)
  | { kind: 'page-failed'; generation: number }
  | { kind: 'dirty-hint'; headSeq: number }
  | { kind: 'reconnect-or-foreground' }
  | { kind: 'live-append'; ledgerEpoch: number; entry: TranscriptWindowEntry; prevSeq?: number | null }
  | ({ kind: 'catch-up-response'; generation: number } & TranscriptCatchUp)
  | { kind: 'catch-up-failed'; generation: number }
  | { kind: 'expand-hydrate'; entryIds: readonly string[] }
  | {
      kind: 'hydrate-response';
      ledgerEpoch: number;
      requestedIds: readonly string[];
      hydratedIds: readonly string[];
      epochMismatch: boolean;
    }
  | { kind: 'hydrate-failed'; requestedIds: readonly string[] }
  | { kind: 'evict-oldest'; windowCap: number };

export type TranscriptSyncEffect =
  | { kind: 'set-live-subscription'; subscribed: boolean }
  | {
      kind: 'fetch-window';
      generation: number;
      expectedEpoch: number | null;
      /** Null requests the newest window. */
      beforeSeq: number | null;
      targetUnits: number;
      byteBudget: number;
      isOpen: boolean;
    }
  | {
      kind: 'fetch-catch-up';
      generation: number;
      expectedEpoch: number;
      afterSeq: number;
      byteBudget: number;
    }
  | {
      kind: 'publish-window';
      mode: 'replace' | 'prepend' | 'append';
      entries: readonly TranscriptWindowEntry[];
      ledgerEpoch: number;
      nextBeforeSeq: number | null;
      hasOlder: boolean;
      hasNewer: boolean;
      headSeq: number;
    }
  | { kind: 'hydrate-entries'; expectedEpoch: number; entryIds: readonly string[] };

export type TranscriptSyncEventOf<K extends TranscriptSyncEvent['kind']> = Extract<
  TranscriptSyncEvent,
  { kind: K }
>;
export type TranscriptSyncEffectOf<K extends TranscriptSyncEffect['kind']> = Extract<
  TranscriptSyncEffect,
  { kind: K }
>;
