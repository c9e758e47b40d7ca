/** The building blocks of a persona's settings. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { Lane } from './modelLanes';

export function ModelLane({ lane: { title, value, detail } }: { lane: Lane }) {
  return (
    <View style={styles.lane} testID="model-lane">
      <Text style={styles.laneTitle}>{title}</Text>
      <Text selectable style={styles.laneValue}>
        {value}
      </Text>
      <Text style={styles.laneDetail}>{detail}</Text>
    </View>
  );
}

export function ReadonlyRow({
  icon,
  title,
  value,
  divider = false,
  accessibilityLabel,
  action,
}: {
  icon: IconName;
  title: string;
  value: string;
  divider?: boolean;
  /** The full text of a shortened value, for screen readers. */
  accessibilityLabel?: string;
  action?: ReactNode;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <View style={[styles.row, divider && styles.divided]}>
      <View style={styles.line}>
        <Icon name={icon} size={20} color={textSecondary} />
        <Text style={styles.rowTitle}>{title}</Text>
        <Text selectable accessibilityLabel={accessibilityLabel} style={styles.rowValue}>
          {value}
        </Text>
      </View>
      {action && <View style={styles.action}>{action}</View>}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  lane: { gap: 2 },
  laneTitle: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.textSecondary },
  laneValue: { ...ui.type.body, color: theme.colors.text },
  laneDetail: { ...ui.type.caption, color: theme.colors.textSecondary },
  row: { gap: ui.space[2], padding: ui.space[4] },
  divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.colors.divider },
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  rowTitle: { ...ui.type.body, color: theme.colors.text },
  rowValue: {
    ...ui.type.bodySmall,
    flex: 1,
    minWidth: 0,
    textAlign: 'right',
    color: theme.colors.textSecondary,
  },
  action: { flexDirection: 'row', justifyContent: 'flex-end' },
}));
