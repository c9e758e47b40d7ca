/** Tracks when a transcript was last loaded, and whether it is still up to date. */
import { elapsedSince } from '@/utils/clock';
import type { Session, SessionMessages } from '../../store/types';

/** The state of a session's list row when a load of its transcript began. */
export type ListWatermark = { updatedAt: number; seq: number; lastReplyTurnId: string | null };

export type FetchOutcome = {
  succeeded: boolean;
  relayError?: string | null;
  listWatermark?: ListWatermark | null;
};

export function beginFetch<R extends Pick<SessionMessages, 'inflightFetches' | 'isSyncing'>>(record: R): R {
  return { ...record, inflightFetches: record.inflightFetches + 1, isSyncing: true };
}

type FetchRecord = Pick<
  SessionMessages,
  | 'inflightFetches'
  | 'isSyncing'
  | 'isLoaded'
  | 'lastNetworkLoadAt'
  | 'networkLoadListWatermark'
  | 'relayError'
>;

export function endFetch<R extends FetchRecord>(record: R, outcome: FetchOutcome, now = Date.now()): R {
  const inflightFetches = Math.max(0, record.inflightFetches - 1);
  const ended = { ...record, inflightFetches, isSyncing: inflightFetches > 0, isLoaded: true };
  return outcome.succeeded
    ? {
        ...ended,
        lastNetworkLoadAt: now,
        networkLoadListWatermark: outcome.listWatermark ?? null,
        relayError: null,
      }
    : { ...ended, relayError: outcome.relayError ?? record.relayError };
}

export function isFresh(
  record: Pick<SessionMessages, 'lastNetworkLoadAt' | 'relayError'>,
  maxAgeMs: number,
  now = Date.now(),
): boolean {
  return (
    record.lastNetworkLoadAt > 0 &&
    elapsedSince(record.lastNetworkLoadAt, now) < maxAgeMs &&
    !record.relayError
  );
}

/** Messages that are written while a fetch runs don't make the transcript loaded before the fetch ends. */
export function isLoadedAfterWrite(record: Pick<SessionMessages, 'inflightFetches' | 'isLoaded'>): boolean {
  return record.inflightFetches > 0 ? record.isLoaded : true;
}

/** A reload waits at least the minimum delay, and keeps its distance from the last one. */
export function canonicalReloadDelay(
  lastReloadAt: number | null | undefined,
  now: number,
  minDelayMs: number,
  spacingMs: number,
): number {
  return lastReloadAt == null ? minDelayMs : Math.max(minDelayMs, spacingMs - (now - lastReloadAt));
}

export function listWatermarkOf(
  session: Pick<Session, 'updatedAt' | 'seq'> &
    Partial<Pick<Session, 'lastUserMessageAt' | 'lastReplyTurnId'>>,
): ListWatermark {
  return {
    updatedAt: Math.max(finiteOrZero(session.updatedAt), finiteOrZero(session.lastUserMessageAt)),
    seq: finiteOrZero(session.seq),
    lastReplyTurnId: session.lastReplyTurnId ?? null,
  };
}

/** True if the list shows a change that the load can't have seen. */
export function listIsAheadOf(list: ListWatermark, loaded: ListWatermark | null | undefined): boolean {
  if (!loaded) return false;
  return (
    list.updatedAt > loaded.updatedAt ||
    list.seq > loaded.seq ||
    (list.lastReplyTurnId !== null && list.lastReplyTurnId !== loaded.lastReplyTurnId)
  );
}

export function residentNewestAt(messages: readonly { createdAt: number }[]): number {
  return messages.reduce((newest, { createdAt }) => Math.max(newest, finiteOrZero(createdAt)), 0);
}

export function canReuseResidentTailOnOpen(
  tail: { fresh: boolean } & Partial<Pick<SessionMessages, 'windowDirection' | 'hasNewerMessages'>>,
): boolean {
  return tail.fresh && tail.windowDirection !== 'older' && tail.hasNewerMessages !== true;
}

export type OpenFetchInput = {
  canReuseResidentTail: boolean;
  list: ListWatermark;
  /** The list as it was when the last successful load began. */
  loadedAt: ListWatermark | null | undefined;
  residentNewestAt: number;
};

export function canSkipOpenFetch(input: OpenFetchInput): boolean {
  const { canReuseResidentTail, list, loadedAt } = input;
  if (!canReuseResidentTail) return false;
  // Messages that arrived live since the load have changed the list too.
  return !listIsAheadOf(
    list,
    loadedAt && { ...loadedAt, updatedAt: Math.max(loadedAt.updatedAt, input.residentNewestAt) },
  );
}

function finiteOrZero(value: number | null | undefined): number {
  return typeof value === 'number' && Number.isFinite(value) ? value : 0;
}
