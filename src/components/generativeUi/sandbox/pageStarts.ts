/**
 * Remembers the pages that the app did not live through. A browser may run a framed page in the thread of the app: one that
 * never stops computing then freezes the window, and would do so again whenever its conversation opens.
 */
import { isAppActive, watchAppState } from '@/platform/appState';
import { openKeyValueStore } from '@/platform/keyValueStore';

/** How often a window shows that it has not frozen. */
const BEAT_MS = 1000;
const ALIVE_MS = 3 * BEAT_MS;

/**
 * A page is marked with the time for as long as it runs in a visible window. A frozen window neither takes the mark away
 * nor renews it.
 */
const marks = openKeyValueStore('page-starts');
/** This window has lived through their starts, whatever the store says. */
const survived = new Set<string>();
/** In how many places each page runs. */
const running = new Map<string, number>();

export function frozeTheApp(pageId: string): boolean {
  const aliveAt = marks.getNumber(pageId);
  return !survived.has(pageId) && aliveAt !== undefined && Date.now() - aliveAt > ALIVE_MS;
}

/** The page had to be taken down. */
export function noteFreeze(pageId: string): void {
  survived.delete(pageId);
  mark(pageId, 0);
}

/** Returns the function for when the page goes away. */
export function noteStart(pageId: string): () => void {
  const unmark = () => {
    if (survived.has(pageId)) marks.delete(pageId);
  };
  const follow = (isVisible: boolean) => {
    if (!isVisible) unmark();
    else if (survived.has(pageId)) mark(pageId, Date.now());
  };
  const change = (by: number) => running.set(pageId, (running.get(pageId) ?? 0) + by).get(pageId);

  survived.add(pageId);
  change(1);
  follow(isAppActive());
  const unwatch = watchAppState(follow);
  const beating = setInterval(() => follow(isAppActive()), BEAT_MS);
  window.addEventListener('pagehide', unmark);
  return () => {
    unwatch();
    clearInterval(beating);
    window.removeEventListener('pagehide', unmark);
    if (change(-1) === 0) unmark();
  };
}

function mark(pageId: string, aliveAt: number): void {
  try {
    marks.set(pageId, aliveAt);
  } catch {
    // The store is full. The page runs all the same.
  }
}
