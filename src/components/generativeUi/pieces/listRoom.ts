/**
 * Keeps agent-made interface from freezing the app by limiting the total number of list entries. Otherwise, a template
 * of a thousand characters could repeat a list of options until there are sixty thousand.
 */
import { createContext, use } from 'react';

const ENTRIES_MAX = 2000;
/** The limits for a single list, however many entries the others have. */
const LIST_ENTRIES = { min: 5, max: 500 };

/** The number of lists that share the total, each counted as often as it is rendered. */
export const ListCount = createContext(1);

/**
 * Returns as many of the first entries as the list may render. Each entry of a list with large ones counts as `size`
 * entries.
 */
export function useShownEntries<Entry>(entries: readonly Entry[], size = 1): readonly Entry[] {
  const share = Math.floor(ENTRIES_MAX / use(ListCount) / Math.max(1, size));
  return entries.slice(0, Math.min(LIST_ENTRIES.max, Math.max(LIST_ENTRIES.min, share)));
}
