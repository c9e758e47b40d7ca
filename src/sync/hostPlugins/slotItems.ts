/** Which entries stand in a place of the interface: those of a machine's plugins together with the user's own. */
import { readRows } from '@/utils/lenient';
import { bySlotOrder, type SlotEntry, SlotEntrySchema } from '../uiSlots/slotFormat';
import { slotAcceptsTarget } from '../uiSlots/slotRegistry';
import type { UserSlotEntry } from '../uiSlots/slotState';
import type { HostPlugin, PluginPage } from './hostPlugin';

export type PluginSlotEntry = {
  pluginId: string;
  entry: SlotEntry;
  /** The page that the entry opens, if it opens any. */
  page: PluginPage | null;
};

export type SlotItem = { key: string } & (
  | ({ source: 'plugin' } & PluginSlotEntry)
  | ({ source: 'user' } & UserSlotEntry)
);

export function pluginEntriesForSlot(
  plugins: readonly Pick<HostPlugin, 'id' | 'enabled' | 'entries' | 'pages'>[],
  slot: string,
): PluginSlotEntry[] {
  return plugins
    .filter(({ enabled }) => enabled)
    .flatMap(({ id: pluginId, entries, pages }) =>
      readRows(entries, SlotEntrySchema).flatMap((entry): PluginSlotEntry[] => {
        const { target } = entry;
        if (entry.slot !== slot || !slotAcceptsTarget(slot, target.kind)) return [];
        if (target.kind !== 'page') return [{ pluginId, entry, page: null }];
        const page = pages.find(({ id }) => id === target.page);
        return page ? [{ pluginId, entry, page }] : [];
      }),
    )
    .sort(bySlotOrder);
}

/** Plugins come first among entries of the same order. */
export function mergeSlotItems(
  userEntries: readonly UserSlotEntry[],
  pluginEntries: readonly PluginSlotEntry[],
): SlotItem[] {
  return [
    ...pluginEntries.map(
      (added): SlotItem => ({
        source: 'plugin',
        key: `plugin:${added.pluginId}:${added.entry.id}`,
        ...added,
      }),
    ),
    ...userEntries.map(
      (added): SlotItem => ({ source: 'user', key: `user:${added.slug}:${added.entry.id}`, ...added }),
    ),
  ].sort(bySlotOrder);
}
