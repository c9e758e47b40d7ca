/** The entries that host plugins and the user have placed above the composer. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { type OpenSlotItem, SlotItemTarget } from '@/components/plugins/slots/SlotItemTarget';
import { touchGap } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { namedIcon } from '@/components/ui/icons/isIconName';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useSlotItems } from '@/hooks/useSlotItems';
import { hapticsLight } from '@/platform/haptics';
import type { SlotItem } from '@/sync/hostPlugins/slotItems';
import { ui } from '@/theme/sizeTokens';
import { composerControl } from './composerControl';

type UserComposerStripProps = { sessionId: string; machineId: string | null; workdir?: string };

export function UserComposerStrip({ sessionId, machineId, workdir }: UserComposerStripProps) {
  const { textSecondary } = useUnistyles().theme.colors;
  const items = useSlotItems('composer-above', machineId, workdir);
  const [opened, setOpened] = useState<OpenSlotItem | null>(null);
  const open = (item: SlotItem) => {
    hapticsLight();
    setOpened({ item, context: { sessionId } });
  };
  // An open target stays when the entries disappear, which happens while the machine doesn't answer.
  return (
    <>
      {items.length > 0 && (
        <View style={styles.strip} testID="composer-user-strip">
          {items.map((item) => {
            const { icon, title } = item.entry;
            return (
              <PlainPressable
                key={item.key}
                feedback="fill"
                onPress={() => open(item)}
                style={styles.chip}
                testID={chipTestId(item)}
              >
                <Icon name={namedIcon(icon, 'flash-outline')} size={14} color={textSecondary} />
                <Text numberOfLines={1} style={styles.label}>
                  {title}
                </Text>
              </PlainPressable>
            );
          })}
        </View>
      )}
      {opened && <SlotItemTarget open={opened} machineId={machineId} onClose={() => setOpened(null)} />}
    </>
  );
}

function chipTestId(item: SlotItem): string {
  return item.source === 'user'
    ? `composer-user-${item.slug}-${item.entry.id}`
    : `composer-plugin-${item.pluginId}-${item.entry.id}`;
}

const styles = StyleSheet.create((theme) => ({
  strip: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: touchGap(ui.control.compact, ui.space[2]),
    paddingBottom: ui.space[2],
  },
  chip: {
    ...composerControl.chip,
    maxWidth: '100%',
    paddingHorizontal: ui.space[3],
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
  },
  label: { ...ui.type.label, flexShrink: 1, color: theme.colors.text },
}));
