import { isRouteHiddenOnStorefront } from '@/config/storefrontPolicy';
import type { SettingsCategory, SettingsGroup } from '../settingsDestinations';

const GROUP_ORDER: readonly SettingsGroup[] = ['personal', 'integrations', 'app'];

/** The pages that this build has and whose name holds the searched words, by group. A group without any is left out. */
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
