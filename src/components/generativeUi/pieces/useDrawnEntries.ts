/**
 * Draws the lists of agent-made interface in pieces, one list after another: a template of a thousand characters can repeat
 * a list of options until there are sixty thousand, which would freeze the app if all were drawn at once.
 */
import { createContext, use } from 'react';
import { useGrowingCount } from '@/hooks/useGrowingCount';

const ENTRIES_AT_ONCE = 40;
/** All copies of a repeated list together have no more entries: nested repetitions would multiply without end. */
const ENTRIES_MAX = 20_000;

/** How many times this part of an interface is repeated. */
export const Copies = createContext(1);

const waiting = new Set<() => void>();

/** The lists draw their next pieces one at a time, so that the page can answer the user in between. */
function inTurn(draw: () => void): () => void {
  if (waiting.size === 0) setTimeout(drawNext, 0);
  waiting.add(draw);
  return () => waiting.delete(draw);
}

function drawNext(): void {
  const [next] = waiting;
  if (!next) return;
  waiting.delete(next);
  if (waiting.size > 0) setTimeout(drawNext, 0);
  next();
}

/** The entries to draw now: `atOnce` at first, and soon all. */
export function useDrawnEntries<Entry>(
  entries: readonly Entry[],
  atOnce = ENTRIES_AT_ONCE,
): readonly Entry[] {
  const most = Math.max(1, Math.floor(ENTRIES_MAX / use(Copies)));
  const drawn = useGrowingCount(Math.min(entries.length, most), atOnce, inTurn);
  return drawn < entries.length ? entries.slice(0, drawn) : entries;
}
