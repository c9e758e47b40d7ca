import {
  LIVE_SETTINGS_CATEGORY_IDS,
  type SettingsCategory,
  type SettingsGroup,
} from '../settingsDestinations';

const GROUP_ORDER: readonly SettingsGroup[] = ['personal', 'integrations', 'app'];

/** The pages whose name holds the searched words, by group. A group without any is left out. */
export function visibleSettingsGroups(
  categories: readonly SettingsCategory[],
  { search, liveBuilt }: { search: string; liveBuilt: boolean },
): { group: SettingsGroup; categories: SettingsCategory[] }[] {
  const query = search.trim().toLowerCase();
  const visible = categories.filter(
    ({ id, nav }) =>
      (liveBuilt || !LIVE_SETTINGS_CATEGORY_IDS.includes(id)) && nav.label.toLowerCase().includes(query),
  );
  return GROUP_ORDER.map((group) => ({
    group,
    categories: visible.filter(({ nav }) => nav.group === group),
  })).filter(({ categories }) => categories.length > 0);
}
