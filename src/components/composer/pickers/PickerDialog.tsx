/** The frame of the composer's pickers, and the groups in which they list skills and agents. */
import type { ReactNode } from 'react';
import { ScrollView, useWindowDimensions, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SourceGroup } from '@/components/skills/sourceGroups';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

type PickerDialogProps = {
  title: string;
  subtitle: string;
  onClose: () => void;
  /** The maximum size of the dialog, and the maximum height of its list. */
  size: { width: number; height: number; listHeight: number };
  buttons: ReactNode;
  children: ReactNode;
  testID: string;
};

export function PickerDialog({
  title,
  subtitle,
  onClose,
  size,
  buttons,
  children,
  testID,
}: PickerDialogProps) {
  const window = useWindowDimensions();
  const maxHeight = Math.min(size.height, window.height - 2 * ui.space[6]);
  return (
    <Surface border padding={0} style={[styles.dialog, { maxWidth: size.width, maxHeight }]} testID={testID}>
      <AppModalHeader title={title} subtitle={subtitle} onClose={onClose} />
      <ScrollView
        style={[styles.list, { maxHeight: size.listHeight }]}
        contentContainerStyle={styles.content}
      >
        {children}
      </ScrollView>
      <AppModalFooter>{buttons}</AppModalFooter>
    </Surface>
  );
}

export function EmptyPicker({ icon, children }: { icon: IconName; children: string }) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <View style={styles.empty}>
      <Icon name={icon} size={28} color={textSecondary} />
      <Text style={styles.emptyText}>{children}</Text>
    </View>
  );
}

type SourcedItem = { id: string; name: string; description?: string };

export function SourceGroupList<Item extends SourcedItem>({
  groups,
  icon,
  detailOf,
  onSelect,
}: {
  groups: readonly SourceGroup<Item>[];
  icon: IconName;
  /** Shows at the end of the row. */
  detailOf: (item: Item) => string | undefined;
  onSelect?: (item: Item) => void;
}) {
  const { colors } = useUnistyles().theme;
  return groups.map(({ source, color, label, items }) => (
    <View key={source}>
      <Text accessibilityRole="header" style={[styles.header, { color: inkOf(color, colors) }]}>
        {label}
      </Text>
      {items.map((item) => (
        <PlainPressable
          key={item.id}
          feedback="fill"
          onPress={onSelect && (() => onSelect(item))}
          style={styles.row}
          testID={`picker-row-${item.id}`}
        >
          <Icon name={icon} size={19} color={color} />
          <View style={styles.words}>
            <Text style={styles.name}>{item.name}</Text>
            {!!item.description && (
              <Text numberOfLines={2} style={styles.description}>
                {item.description}
              </Text>
            )}
          </View>
          {!!detailOf(item) && <Text style={styles.detail}>{detailOf(item)}</Text>}
        </PlainPressable>
      ))}
    </View>
  ));
}

const styles = StyleSheet.create((theme) => ({
  dialog: { width: '100%', overflow: 'hidden', borderRadius: ui.radius.dialog },
  list: { flexGrow: 0, flexShrink: 1 },
  content: { paddingVertical: ui.space[2] },
  empty: {
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[8],
    paddingVertical: ui.space[8],
  },
  emptyText: { ...ui.type.bodySmall, textAlign: 'center', color: theme.colors.textSecondary },
  header: {
    ...ui.type.caption,
    ...semiBoldText(),
    paddingHorizontal: ui.space[6],
    paddingTop: ui.space[3],
    paddingBottom: ui.space[1],
    letterSpacing: 0.6,
    textTransform: 'uppercase',
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[6],
    paddingVertical: ui.space[2],
  },
  words: { flex: 1, minWidth: 0 },
  name: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  description: { ...ui.type.caption, color: theme.colors.textSecondary },
  detail: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
