/**
 * Keeps agent-made interface from freezing the app: the lists in it share how many entries they may draw. A template of a
 * thousand characters can otherwise repeat a list of options until there are sixty thousand.
 */
import { createContext, use } from 'react';

const ENTRIES_MAX = 2000;
/** How many entries a single list may draw, however many the other lists hold. */
const LIST_ENTRIES = { min: 5, max: 500 };

/** How many lists share the room, counting each as often as it is drawn. */
export const ListCount = createContext(1);

/** The first entries of a list, as many as it has room for. One that is large takes the room of `size` others. */
export function useShownEntries<Entry>(entries: readonly Entry[], size = 1): readonly Entry[] {
  const share = Math.floor(ENTRIES_MAX / use(ListCount) / Math.max(1, size));
  return entries.slice(0, Math.min(LIST_ENTRIES.max, Math.max(LIST_ENTRIES.min, share)));
}
