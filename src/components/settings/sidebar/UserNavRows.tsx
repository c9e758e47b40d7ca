/** Pages that host plugins and the user have added to the navigation. */
import { router } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { type OpenSlotItem, SlotItemTarget } from '@/components/plugins/slots/SlotItemTarget';
import { Icon } from '@/components/ui/icons/Icon';
import { askedIcon } from '@/components/ui/icons/isIconName';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useSlotItems } from '@/hooks/useSlotItems';
import type { SlotItem } from '@/sync/hostPlugins/slotItems';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { slotSpec } from '@/sync/uiSlots/slotRegistry';
import { semiBoldText } from '@/theme/typography';
import { SIDEBAR_ROW_ICON, sidebarRowLabel, sidebarRowStyle } from './sidebarRowStyle';

const SLOT = 'nav-item';

/** Without a machine, those of the one whose personas are shown. */
export function UserNavRows({ machineId }: { machineId?: string }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const personaMachineId = useWobbaMachineId();
  const ofMachine = machineId ?? personaMachineId;
  const items = useSlotItems(SLOT, ofMachine);
  const [opened, setOpened] = useState<OpenSlotItem | null>(null);

  const open = (item: SlotItem) => {
    if (item.source === 'plugin') setOpened({ item });
    else router.push(`/plugin-page/${encodeURIComponent(item.slug)}/${encodeURIComponent(item.entry.id)}`);
  };
  // What is open stays when the entries go, as they do for a machine that can't be asked.
  return (
    <>
      {items.length > 0 && (
        <View testID="nav-slot-rows">
          {items.slice(0, slotSpec(SLOT)?.maxItems).map((item) => {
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
                  <Icon name={askedIcon(icon, 'apps-outline')} size={16} color={textSecondary} />
                </View>
                <Text numberOfLines={1} style={styles.label}>
                  {title}
                </Text>
              </PlainPressable>
            );
          })}
        </View>
      )}
      {opened && <SlotItemTarget open={opened} machineId={ofMachine} onClose={() => setOpened(null)} />}
    </>
  );
}

function rowTestId(item: SlotItem): string {
  return item.source === 'user'
    ? `nav-user-${item.slug}-${item.entry.id}`
    : `nav-plugin-${item.pluginId}-${item.entry.id}`;
}

const styles = StyleSheet.create((theme) => ({
  row: sidebarRowStyle(theme.colors.accent.subtle),
  pressed: { backgroundColor: theme.colors.accent.subtle },
  icon: { width: SIDEBAR_ROW_ICON, alignItems: 'center' },
  label: { ...sidebarRowLabel, ...semiBoldText(), color: theme.colors.textSecondary },
}));
