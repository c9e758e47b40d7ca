/** Small pieces that the detail panel, its tabs and its pages share. */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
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

export type DetailRowProps = {
  icon: IconName;
  iconColor?: string;
  title: string;
  summary?: string;
  /** A short text at the end of the title's line. */
  meta?: string;
  onPress?: () => void;
  testID?: string;
  /** Set by the surrounding group. */
  showDivider?: boolean;
};

/** A titled card of entries in one of the tabs. */
export function DetailGroup(props: { title: string; children: ReactNode }) {
  return <ItemGroup {...props} titleStyle={styles.groupTitle} />;
}

/** An entry of a list in one of the tabs. */
export function DetailRow({ icon, iconColor, summary, meta, ...row }: DetailRowProps) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <Item
      {...row}
      titleLines={1}
      titleStyle={semiBoldText()}
      icon={
        <View style={styles.badge}>
          <Icon name={icon} size={16} color={iconColor ?? textSecondary} />
        </View>
      }
      showChevron={false}
      subtitle={summary}
      subtitleLines={2}
      titleEnd={meta}
    />
  );
}

export function StatusPill({ status }: { status: ActivityStatus }) {
  const color = useStatusColor(status);
  return (
    <View style={[styles.pill, { borderColor: color }]}>
      <StatusDot color={color} size={6} />
      <Text style={styles.pillText}>{ACTIVITY_STATUS_LABEL[status]}</Text>
    </View>
  );
}

/** Aligns other content with the column of cards around it. */
export function CardColumn({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  return (
    <ContentColumn padded={false} style={[styles.column, style]}>
      {children}
    </ContentColumn>
  );
}

const styles = StyleSheet.create((theme) => ({
  close: {
    width: 36,
    height: 36,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  groupTitle: { ...semiBoldText(), textTransform: 'none', color: theme.colors.textSecondary },
  badge: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  column: { paddingHorizontal: ui.space[4] },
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
  pillText: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.text },
}));
