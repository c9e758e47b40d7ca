/** A thin progress bar. */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

export function PercentBar({
  percent,
  label,
  color,
  style,
}: {
  /** Undefined while it isn't known. */
  percent: number | undefined;
  label?: string;
  /** The accent colour by default. */
  color?: string;
  /** Style of the whole bar, such as the colour of its empty part. */
  style?: StyleProp<ViewStyle>;
}) {
  return (
    <View
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
      style={[styles.track, style]}
    >
      <View style={[styles.fill, { width: `${percent ?? 0}%` }, !!color && { backgroundColor: color }]} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  track: {
    height: ui.space[1],
    overflow: 'hidden',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  fill: { height: '100%', borderRadius: ui.radius.pill, backgroundColor: theme.colors.accent.base },
}));
