/**
 * Remembers the pages that have frozen the app or were stopped, so that they start only when the user asks for it. A browser
 * may run a framed page in the app's own thread: one that computes without end freezes the window, and would do so again
 * whenever its conversation opens.
 */
import { openKeyValueStore } from '@/platform/keyValueStore';
import { elapsedSince } from '@/utils/clock';

/** How long a page must run before it counts as harmless. */
const PROVEN_MS = 3000;

/** When each page has started, until it counts as harmless. In a frozen window, nothing removes the time. */
const starts = openKeyValueStore('page-starts');

export function frozeTheApp(pageId: string): boolean {
  const startedAt = starts.getNumber(pageId);
  return startedAt !== undefined && elapsedSince(startedAt) > PROVEN_MS;
}

/** Called when the page had to be stopped. */
export function noteFreeze(pageId: string): void {
  keep(pageId, 0);
}

/** Returns the function to call when the page is removed. */
export function noteStart(pageId: string): () => void {
  const startedAt = Date.now();
  keep(pageId, startedAt);
  const acquit = () => {
    if (starts.getNumber(pageId) === startedAt) starts.delete(pageId);
  };
  const timer = setTimeout(acquit, PROVEN_MS);
  // Phones have no such event.
  globalThis.addEventListener?.('pagehide', acquit);
  return () => {
    clearTimeout(timer);
    globalThis.removeEventListener?.('pagehide', acquit);
    acquit();
  };
}

function keep(pageId: string, startedAt: number): void {
  try {
    starts.set(pageId, startedAt);
  } catch {
    // The store is full. The page runs nevertheless.
  }
}
