/** What the connectors hub shows of its catalogue. Each keeps the order of the entries. */
import { CATEGORY_ORDER, type ConnectorCategory, type ConnectorEntry } from './connectorEntries';

/**
 * Entries beyond the sixth that qualify are not lost, because availableEntries still lists them.
 */
const RECOMMENDED_MAX = 6;

export function connectedEntries(entries: readonly ConnectorEntry[]): ConnectorEntry[] {
  return entries.filter(({ state }) => state === 'connected' || state === 'paused' || state === 'attention');
}

export function connectedCount(entries: readonly ConnectorEntry[]): number {
  return connectedEntries(entries).length;
}

/** The public directory is not ours to recommend. */
export function recommendedEntries(entries: readonly ConnectorEntry[]): ConnectorEntry[] {
  // The filter runs before the cut, so unfit entries take up none of the six places. An entry
  // backed by a device passes without being verified.
  return entries
    .filter(
      ({ state, recommended, verified, backing }) =>
        state === 'available' &&
        recommended &&
        (verified || backing.kind === 'device') &&
        backing.kind !== 'directory',
    )
    .slice(0, RECOMMENDED_MAX);
}

/** What can be added, without the recommended entries. */
export function availableEntries(entries: readonly ConnectorEntry[]): ConnectorEntry[] {
  // The set compares objects, not ids. This works because the filters hand on the very objects of
  // `entries`; copying them in between would list recommended entries twice.
  const recommended = new Set(recommendedEntries(entries));
  return entries.filter(
    (entry) => (entry.state === 'available' || entry.state === 'unsupported') && !recommended.has(entry),
  );
}

export function visibleCategories(entries: readonly ConnectorEntry[]): ConnectorCategory[] {
  const present = new Set(entries.map(({ category }) => category));
  // The order comes from CATEGORY_ORDER, so a category absent from it would not show even when
  // entries have it.
  return CATEGORY_ORDER.filter((category) => present.has(category));
}

export function filterByCategory(
  entries: readonly ConnectorEntry[],
  category: ConnectorCategory | 'all',
): ConnectorEntry[] {
  return entries.filter((entry) => category === 'all' || entry.category === category);
}

export function searchEntries(
  entries: readonly ConnectorEntry[],
  query: string,
  categoryLabel: (category: ConnectorCategory) => string,
): ConnectorEntry[] {
  const sought = query.trim().toLocaleLowerCase();
  // A query of nothing but spaces counts as none. The copy keeps the caller's list apart from the
  // result.
  if (!sought) return [...entries];
  return entries.filter(({ name, typeLabel = '', description, category }) =>
    [name, typeLabel, description, categoryLabel(category)].some((text) =>
      text.toLocaleLowerCase().includes(sought),
    ),
  );
}
