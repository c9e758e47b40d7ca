/** A row of a breakdown: its label, its amount, and a bar that compares it with the largest row. */

import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { PercentBar } from '@/components/ui/PercentBar';
import { Text } from '@/components/ui/Text';
import { formatNumber } from '@/text/formatNumber';
import { ui } from '@/theme/sizeTokens';

export type UsageBarProps = {
  label: string;
  value: number;
  maxValue: number;
  color?: string;
  /** Shows the share of the largest row instead of the value. A formatter takes precedence. */
  showPercentage?: boolean;
  height?: number;
  formatValue?: (value: number) => string;
};

export function UsageBar({
  label,
  value,
  maxValue,
  color,
  showPercentage = false,
  height = 8,
  formatValue,
}: UsageBarProps) {
  const { colors } = useUnistyles().theme;
  const percent = maxValue > 0 ? Math.min((value / maxValue) * 100, 100) : 0;
  const plainValue = showPercentage ? `${formatNumber(percent, 1)}%` : formatNumber(value);
  return (
    <View style={styles.row}>
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.label}>
          {label}
        </Text>
        <Text style={styles.value}>{formatValue ? formatValue(value) : plainValue}</Text>
      </View>
      <PercentBar
        percent={percent}
        label={label}
        color={color ?? colors.status.connecting}
        style={[styles.track, { height }]}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { gap: ui.space[1] },
  // If there is no room beside the label, the value wraps below it.
  words: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    columnGap: ui.space[3],
  },
  label: { ...ui.type.bodySmall, flexShrink: 1, color: theme.colors.text },
  value: {
    ...ui.type.caption,
    marginLeft: 'auto',
    color: theme.colors.textSecondary,
    fontVariant: ['tabular-nums'],
  },
  track: { backgroundColor: theme.colors.divider },
}));
