/**
 * Remembers the pages that have frozen the app. A browser may run a framed page in the app's own thread. If the page
 * never stops computing, the window freezes, and would do so again whenever its conversation opens.
 */
import { isAppActive, watchAppState } from '@/platform/appState';
import { openKeyValueStore } from '@/platform/keyValueStore';
import { elapsedSince } from '@/utils/clock';

/** How often a window records that it hasn't frozen. */
const BEAT_MS = 1000;
const ALIVE_MS = 3 * BEAT_MS;

/** Stores the time for each page while it runs in a visible window. A frozen window neither removes nor renews it. */
const marks = openKeyValueStore('page-starts');
/** The pages that have started in this window without freezing it, whatever the store contains. */
const survived = new Set<string>();
/** The number of frames in which each page runs. */
const running = new Map<string, number>();

export function frozeTheApp(pageId: string): boolean {
  const aliveAt = marks.getNumber(pageId);
  return !survived.has(pageId) && aliveAt !== undefined && elapsedSince(aliveAt) > ALIVE_MS;
}

/** Called when the page had to be removed. */
export function noteFreeze(pageId: string): void {
  survived.delete(pageId);
  mark(pageId, 0);
}

/** Returns the function to call when the page is removed. */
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
    // The store is full. The page runs nevertheless.
  }
}
