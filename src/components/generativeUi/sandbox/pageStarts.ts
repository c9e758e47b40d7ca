/**
 * Remembers the pages whose start the app did not live through. A browser may run a framed page in the thread of the app:
 * one that never stops computing then freezes the window, and would do so again whenever its conversation opens.
 */
import { openKeyValueStore } from '@/platform/keyValueStore';

const ALIVE_AFTER_MS = 3000;

const starts = openKeyValueStore('page-starts');
/** This window has lived through their starts, whatever the store says. */
const survived = new Set<string>();

export function frozeTheApp(pageId: string): boolean {
  return !survived.has(pageId) && starts.getNumber(pageId) !== undefined;
}

/** Returns the function for when the page goes away. */
export function noteStart(pageId: string): () => void {
  survived.add(pageId);
  const forget = () => {
    clearTimeout(timer);
    window.removeEventListener('pagehide', forget);
    starts.delete(pageId);
  };
  // Neither comes from a frozen window.
  const timer = setTimeout(forget, ALIVE_AFTER_MS);
  window.addEventListener('pagehide', forget);
  try {
    starts.set(pageId, Date.now());
  } catch {
    // The store is full. The page runs all the same.
  }
  return forget;
}
