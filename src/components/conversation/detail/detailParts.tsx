/** Small pieces that the detail panel, its tabs and its pages share. */
import type { ColorValue } from 'react-native';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import type { MemoryActivityItem } from '@/sync/personas/memory/memoryRecords';
import { ACTIVITY_STATUS_LABEL } from '@/sync/personas/memory/memoryRecords';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

type ActivityStatus = MemoryActivityItem['status'];

export const ACTIVITY_KIND_ICON: Readonly<Record<MemoryActivityItem['kind'], IconName>> = {
  thread: 'git-branch-outline',
  dream: 'sparkles-outline',
  note: 'bookmark-outline',
};

export function useStatusColor(status: ActivityStatus): string {
  const { colors } = useUnistyles().theme;
  switch (status) {
    case 'failed':
      return colors.warningCritical;
    case 'done':
      return colors.success;
    case 'waiting':
      return colors.status.connecting;
    case 'running':
    case 'stopped':
      return colors.textSecondary;
  }
}

export function CloseButton(props: { label: string; onPress: () => void; testID: string }) {
  const { text } = useUnistyles().theme.colors;
  return <IconButton {...props} icon="close" color={text} hitSlop={12} style={styles.close} />;
}

export type RowProps = {
  icon: IconName;
  iconColor: ColorValue;
  title: string;
  summary?: string;
  /** Short, at the end of the title's line. */
  meta?: string;
  onPress?: () => void;
  selected?: boolean;
  testID?: string;
};

export function Row({ icon, iconColor, title, summary, meta, onPress, selected, testID }: RowProps) {
  return (
    <PlainPressable
      feedback="fill"
      onPress={onPress}
      aria-selected={selected}
      style={[styles.row, selected && styles.selected]}
      testID={testID}
    >
      <View style={styles.badge}>
        <Icon name={icon} size={16} color={iconColor} />
      </View>
      <View style={styles.texts}>
        <View style={styles.titleLine}>
          <Text numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          {!!meta && <Text style={styles.meta}>{meta}</Text>}
        </View>
        {!!summary && (
          <Text numberOfLines={2} style={styles.summary}>
            {summary}
          </Text>
        )}
      </View>
    </PlainPressable>
  );
}

export function StatusPill({ status }: { status: ActivityStatus }) {
  const color = useStatusColor(status);
  return (
    <View style={[styles.pill, { borderColor: color }]}>
      <StatusDot color={color} size={6} />
      <Text style={[styles.pillText, { color }]}>{ACTIVITY_STATUS_LABEL[status]}</Text>
    </View>
  );
}

export function SectionLabel({ text }: { text: string }) {
  return (
    <Text accessibilityRole="header" aria-level={3} style={styles.sectionLabel}>
      {text}
    </Text>
  );
}

/** A tab, or a part of it, that has nothing to show. */
export function Empty({ text }: { text: string }) {
  return <Text style={styles.empty}>{text}</Text>;
}

const styles = StyleSheet.create((theme) => ({
  close: {
    width: 36,
    height: 36,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingVertical: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.control,
  },
  selected: { backgroundColor: theme.colors.surfaceSelected },
  badge: {
    alignItems: 'center',
    justifyContent: 'center',
    width: ui.control.compact,
    height: ui.control.compact,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  texts: { flex: 1, minWidth: 0 },
  titleLine: { flexDirection: 'row', alignItems: 'baseline', gap: ui.space[2] },
  title: { ...ui.type.bodySmall, ...semiBoldText(), flex: 1, color: theme.colors.text },
  meta: { ...ui.type.caption, color: theme.colors.textSecondary },
  summary: { ...ui.type.secondary, color: theme.colors.textSecondary },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: ui.space[1],
    paddingVertical: 2,
    paddingHorizontal: ui.space[2],
    borderWidth: 1,
    borderRadius: ui.radius.pill,
  },
  pillText: { ...ui.type.caption, ...semiBoldText() },
  sectionLabel: {
    ...ui.type.secondary,
    ...semiBoldText(),
    paddingTop: ui.space[4],
    paddingBottom: ui.space[2],
    paddingHorizontal: ui.space[3],
    color: theme.colors.textSecondary,
  },
  empty: {
    ...ui.type.secondary,
    paddingVertical: ui.space[8],
    paddingHorizontal: ui.space[6],
    textAlign: 'center',
    color: theme.colors.textSecondary,
  },
}));
