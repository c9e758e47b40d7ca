/** A child thread on one line: its state, title and folder. */
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { threadLineLabel } from '@/sync/personas/texts/dispatchLine';
import type { WobbaThreadStatus } from '@/sync/personas/wobbaRecords';
import { ui } from '@/theme/sizeTokens';
import { Icon } from './icons/Icon';
import { PlainPressable } from './PlainPressable';
import { StatusDot } from './StatusDot';
import { Text } from './Text';

const CHEVRON_SIZE = 14;
const DOT_SIZE = 7;

/** Distance from the row's start to its label, to align other content with it. */
export const THREAD_LINE_LABEL_INSET = ui.space[3] + CHEVRON_SIZE + ui.space[2] + DOT_SIZE + ui.space[2];

export function useThreadStatusColor(status: WobbaThreadStatus): string {
  const colors = useUnistyles().theme.colors.status;
  switch (status) {
    case 'running':
      return colors.connecting;
    case 'done':
      return colors.connected;
    case 'failed':
      return colors.error;
    default:
      return colors.default;
  }
}

type ThreadLineRowProps = {
  threadId: string;
  title: string;
  status: WobbaThreadStatus;
  /** Replaces the default text for the status. */
  statusLabel?: string;
  locationLabel?: string | null;
  onPress: () => void;
  disabled?: boolean;
  testID?: string;
};

export const ThreadLineRow = memo(function ThreadLineRow({
  threadId,
  title,
  status,
  statusLabel,
  locationLabel,
  onPress,
  disabled = false,
  testID,
}: ThreadLineRowProps) {
  const { theme } = useUnistyles();
  const statusColor = useThreadStatusColor(status);
  return (
    <PlainPressable
      onPress={disabled ? undefined : onPress}
      testID={testID ?? `thread-line-${threadId}`}
      style={styles.row}
    >
      <View style={styles.chevron}>
        {!disabled && <Icon name="chevron-forward" size={CHEVRON_SIZE} color={theme.colors.textSecondary} />}
      </View>
      <StatusDot color={statusColor} size={DOT_SIZE} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.label}>
          {threadLineLabel({ title, status, label: statusLabel })}
        </Text>
        {!!locationLabel && (
          <View style={styles.badge}>
            <Text numberOfLines={1} style={styles.location}>
              {locationLabel}
            </Text>
          </View>
        )}
      </View>
    </PlainPressable>
  );
});

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
  },
  chevron: { width: CHEVRON_SIZE },
  words: { flex: 1, minWidth: 0, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
  label: { ...ui.type.label, flexShrink: 1, color: theme.colors.text },
  badge: {
    maxWidth: '100%',
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: 6,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surfaceHigh,
  },
  location: { fontSize: 11, lineHeight: 14, color: theme.colors.textSecondary },
}));
