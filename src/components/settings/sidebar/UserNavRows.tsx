/** Navigation entries that were added by host plugins and by the user. */
import { router } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { type OpenSlotItem, SlotItemTarget } from '@/components/plugins/slots/SlotItemTarget';
import { Icon } from '@/components/ui/icons/Icon';
import { namedIcon } from '@/components/ui/icons/isIconName';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useSlotItems } from '@/hooks/useSlotItems';
import type { SlotItem } from '@/sync/hostPlugins/slotItems';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { slotSpec } from '@/sync/uiSlots/slotRegistry';
import { semiBoldText } from '@/theme/typography';
import { SIDEBAR_ROW_ICON, sidebarRowLabel, sidebarRowStyle } from './sidebarRowStyle';

/**
 * Selects both the entries and the limit on their number, so the two can't refer to different
 * slots.
 */
const SLOT = 'nav-item';

/** By default, shows the entries of the machine whose personas are shown. */
export function UserNavRows({ machineId }: { machineId?: string }) {
  // The entries have no selected state, so one muted color serves all icons.
  const { textSecondary } = useUnistyles().theme.colors;
  const personaMachineId = useWobbaMachineId();
  // A machine given by the caller wins over the one of the personas.
  const ofMachine = machineId ?? personaMachineId;
  // May hold more entries than are drawn, since the list is cut to the maximum of the slot.
  // Without a maximum, slice gets undefined as its end and keeps them all.
  const items = useSlotItems(SLOT, ofMachine);
  // Keeps the pressed entry together with its machine, as they were at that moment, and doesn't
  // look them up in the list again. Null means that nothing is open.
  const [opened, setOpened] = useState<{ open: OpenSlotItem; machineId: string } | null>(null);

  // A plugin's entry opens in place through SlotItemTarget, while other entries have a route of
  // their own. Slug and id are encoded separately, because a slash in either would add a segment
  // to the path: "a/b" becomes "a%2Fb".
  const open = (item: SlotItem) => {
    if (item.source === 'plugin') setOpened({ open: { item }, machineId: ofMachine });
    else router.push(`/plugin-page/${encodeURIComponent(item.slug)}/${encodeURIComponent(item.entry.id)}`);
  };
  // An open page stays open, with its machine, when its entry disappears: the machine can't be reached, or another one
  // was chosen.
  return (
    <>
      {items.length > 0 && (
        <View testID="nav-slot-rows">
          {items.slice(0, slotSpec(SLOT)?.maxItems).map((item) => {
            // The entry names its icon as it likes, so namedIcon gets a fallback for the row.
            const { icon, title } = item.entry;
            return (
              <PlainPressable
                key={item.key}
                accessibilityLabel={title}
                onPress={() => open(item)}
                pressedStyle={styles.pressed}
                style={styles.row}
                testID={rowTestId(item)}
              >
                <View style={styles.icon}>
                  <Icon name={namedIcon(icon, 'apps-outline')} size={16} color={textSecondary} />
                </View>
                <Text numberOfLines={1} style={styles.label}>
                  {title}
                </Text>
              </PlainPressable>
            );
          })}
        </View>
      )}
      {opened && <SlotItemTarget {...opened} onClose={() => setOpened(null)} />}
    </>
  );
}

/**
 * The prefix keeps the two sources apart: a user's slug and a plugin's id may both be "notes",
 * which gives "nav-user-notes-…" and "nav-plugin-notes-…".
 */
function rowTestId(item: SlotItem): string {
  return item.source === 'user'
    ? `nav-user-${item.slug}-${item.entry.id}`
    : `nav-plugin-${item.pluginId}-${item.entry.id}`;
}

const styles = StyleSheet.create((theme) => ({
  row: sidebarRowStyle(theme.colors.sidebar.rowSelected),
  pressed: { backgroundColor: theme.colors.sidebar.rowSelected },
  icon: { width: SIDEBAR_ROW_ICON, alignItems: 'center' },
  label: { ...sidebarRowLabel, ...semiBoldText(), color: theme.colors.textSecondary },
}));
