import type { SettingsCategory, SettingsGroup } from '@/components/navigation/settingsDestinations';
import { isRouteHiddenOnStorefront } from '@/config/storefrontPolicy';

const GROUP_ORDER: readonly SettingsGroup[] = ['personal', 'integrations', 'app'];

/** Returns the pages that this build offers and whose name matches the search, by group. Empty groups are left out. */
export function visibleSettingsGroups(
  categories: readonly SettingsCategory[],
  search: string,
): { group: SettingsGroup; categories: SettingsCategory[] }[] {
  const query = search.trim().toLowerCase();
  const visible = categories.filter(
    ({ path, nav }) => !isRouteHiddenOnStorefront(path) && nav.label.toLowerCase().includes(query),
  );
  return GROUP_ORDER.map((group) => ({
    group,
    categories: visible.filter(({ nav }) => nav.group === group),
  })).filter(({ categories }) => categories.length > 0);
}
