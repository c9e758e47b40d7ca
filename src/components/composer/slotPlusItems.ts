/** The entries of plugins and of the user's own slots in the composer's plus menu. */
import { type OpenUserEntry, type UserSlotEntry, userEntryKey } from '@/components/chat/slotActions';
import { namedIcon } from '@/components/ui/icons/isIconName';
import type { SlotItem } from '@/sync/hostPlugins/slotItems';
import type { ComposerPlusItem } from './plusMenu';

export function buildSlotPlusItems(
  items: readonly SlotItem[],
  openItem: (item: SlotItem) => void,
): ComposerPlusItem[] {
  return items.map((item) => plusItem(`slot:${item.key}`, item.entry, () => openItem(item)));
}

export function buildUserPlusItems(
  entries: readonly UserSlotEntry[],
  openEntry: OpenUserEntry,
): ComposerPlusItem[] {
  return entries.map(({ slug, entry }) =>
    plusItem(userEntryKey(slug, entry.id), entry, () => openEntry({ slug, entryId: entry.id })),
  );
}

function plusItem(
  id: string,
  { title, icon }: UserSlotEntry['entry'],
  onPress: () => void,
): ComposerPlusItem {
  return { id, label: title, detail: null, icon: namedIcon(icon, 'apps-outline'), onPress };
}
