/**
 * Tracks which sessions are on screen. Only their transcripts are kept current; a view that merely needs a transcript
 * to stay in memory pins it.
 */
import { createListeners } from '@/utils/listeners';

type SessionListener = (sessionId: string) => void;

type TranscriptList = {
  /** Whether the reader follows the end. */
  isFollowing(): boolean;
  /** The row at which they read, if they don't. */
  readerPlace?(): { rowId: string } | null;
};

const subscriberCounts = new Map<string, number>();
const liveSince = new Map<string, number>();
const pinCounts = new Map<string, number>();
const shownViewCounts = new Map<string, number>();
const coveredViewCounts = new Map<string, number>();
const lists = new Map<TranscriptList, string>();
const changeListeners = createListeners<[sessionId: string, live: boolean]>('live subscription');
const openedListeners = createListeners<[sessionId: string]>('opened session');

export function addLiveSubscriber(sessionId: string): void {
  if (!countUp(subscriberCounts, sessionId)) return;
  liveSince.set(sessionId, Date.now());
  changeListeners.emit(sessionId, true);
  openedListeners.emit(sessionId);
}

export function removeLiveSubscriber(sessionId: string): void {
  if (!countDown(subscriberCounts, sessionId)) return;
  liveSince.delete(sessionId);
  changeListeners.emit(sessionId, false);
}

export function hasLiveSubscriber(sessionId: string): boolean {
  return subscriberCounts.has(sessionId);
}

/** When the session got its first subscriber, by this device's clock. */
export function liveSubscriptionStart(sessionId: string): number {
  return liveSince.get(sessionId) ?? 0;
}

/** Ends with the session that became live last. */
export function currentLiveSubscriberSessionIds(): string[] {
  return [...subscriberCounts.keys()];
}

/** The listener is called when a session gets its first subscriber and when it loses its last, before the opened listeners. */
export function onLiveSubscriptionChange(listener: (sessionId: string, live: boolean) => void): () => void {
  return changeListeners.subscribe(listener);
}

/** The listener brings the session's transcript up to date. */
export function onLiveSubscriberOpened(listener: SessionListener): () => void {
  return openedListeners.subscribe(listener);
}

/**
 * Calls the opened listeners again, for a session whose transcript could not be reached when its first subscriber came.
 */
export function reportOpenedAgain(sessionId: string): void {
  if (hasLiveSubscriber(sessionId)) openedListeners.emit(sessionId);
}

/**
 * Registers a view that shows the session's stream, and whether another screen covers it. Returns the function that
 * removes it.
 */
export function addLiveStreamView(sessionId: string, isCovered: boolean): () => void {
  const counts = isCovered ? coveredViewCounts : shownViewCounts;
  countUp(counts, sessionId);
  return () => void countDown(counts, sessionId);
}

/** True if another screen covers every view of the session's stream. */
export function isLiveStreamCovered(sessionId: string): boolean {
  return coveredViewCounts.has(sessionId) && !shownViewCounts.has(sessionId);
}

/** Registers a list that shows the session. Returns the function that removes it. */
export function addTranscriptList(sessionId: string, list: TranscriptList): () => void {
  lists.set(list, sessionId);
  return () => void lists.delete(list);
}

/** True if a reader has scrolled up from the end of the session's list. */
export function isReadFurtherUp(sessionId: string): boolean {
  return [...lists].some(([list, shownId]) => shownId === sessionId && !list.isFollowing());
}

/** The rows at which somebody reads who doesn't follow the end. */
export function rowsBeingRead(sessionId: string): string[] {
  return [...lists].flatMap(([list, shownId]) =>
    shownId === sessionId ? (list.readerPlace?.()?.rowId ?? []) : [],
  );
}

export function pinTranscriptMemory(sessionId: string): void {
  countUp(pinCounts, sessionId);
}

export function unpinTranscriptMemory(sessionId: string): void {
  countDown(pinCounts, sessionId);
}

export function hasTranscriptMemoryPin(sessionId: string): boolean {
  return pinCounts.has(sessionId);
}

export function currentPinnedTranscriptSessionIds(): string[] {
  return [...pinCounts.keys()];
}

/** Returns true for the first one. */
function countUp(counts: Map<string, number>, sessionId: string): boolean {
  if (!sessionId) return false;
  const count = counts.get(sessionId) ?? 0;
  counts.set(sessionId, count + 1);
  return count === 0;
}

/** Returns true for the last one. */
function countDown(counts: Map<string, number>, sessionId: string): boolean {
  const count = counts.get(sessionId) ?? 0;
  if (count > 1) {
    counts.set(sessionId, count - 1);
    return false;
  }
  return counts.delete(sessionId);
}
