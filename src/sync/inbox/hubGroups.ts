import type { ConnectorCategory, ConnectorEntry } from './connectorEntries';
import {
  availableEntries,
  connectedEntries,
  filterByCategory,
  recommendedEntries,
  searchEntries,
} from './connectorSelections';

/** The public directory alone has hundreds. */
const AVAILABLE_PREVIEW = 30;

export type HubGroup = 'recommended' | 'connected' | 'available';

export type HubGroups = Record<HubGroup, readonly ConnectorEntry[]> & {
  /** More is available than the group holds. */
  isCut: boolean;
  /** The one group under which the note on phones stands. */
  phoneNote: HubGroup | undefined;
};

/** The three groups of the hub. A search recommends nothing, and shows all that it finds. */
export function hubGroups(
  entries: readonly ConnectorEntry[],
  {
    category,
    query,
    showsAll,
    categoryLabel,
  }: {
    category: ConnectorCategory | 'all';
    query: string;
    showsAll: boolean;
    categoryLabel: (category: ConnectorCategory) => string;
  },
): HubGroups {
  const found = searchEntries(filterByCategory(entries, category), query, categoryLabel);
  const isSearching = query.trim() !== '';
  const all = isSearching
    ? found.filter(({ state }) => state === 'available' || state === 'unsupported')
    : availableEntries(found);
  const isCut = !isSearching && !showsAll && all.length > AVAILABLE_PREVIEW;
  const groups = {
    recommended: isSearching ? [] : recommendedEntries(found),
    connected: connectedEntries(found),
    available: isCut ? all.slice(0, AVAILABLE_PREVIEW) : all,
  };
  const phoneNote = (['available', 'connected', 'recommended'] as const).find((name) =>
    groups[name].some((entry) => entry.category === 'iphone'),
  );
  return { ...groups, isCut, phoneNote };
}
