import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { Text } from './Text';

const MAX_COUNT = 99;
const HEIGHT = 16;

type CountBadgeProps = {
  count: number;
  urgent: boolean;
  /** For the end of a row, where a count that isn't urgent is drawn like the other notes of rows. */
  inRow?: boolean;
  label?: string;
};

/** A small number at the corner of an icon. It renders nothing when there is nothing to count. */
export function CountBadge({ count, urgent, inRow = false, label }: CountBadgeProps) {
  if (count <= 0) return null;
  const isQuiet = inRow && !urgent;
  return (
    <View accessibilityLabel={label} style={[styles.pill, urgent && styles.urgent, isQuiet && styles.quiet]}>
      <Text style={[styles.count, isQuiet && styles.quietCount]}>
        {count > MAX_COUNT ? `${MAX_COUNT}+` : count}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  pill: {
    minWidth: HEIGHT,
    minHeight: HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: ui.space[1],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.status.neutralBadge,
  },
  urgent: { backgroundColor: theme.colors.status.error },
  quiet: { backgroundColor: theme.colors.surfaceHigh },
  count: {
    fontSize: 10,
    lineHeight: 12,
    ...semiBoldText(),
    color: theme.colors.status.onError,
    // Some browsers enlarge small fonts for their user.
    _web: { lineHeight: 'normal' },
  },
  quietCount: { color: theme.colors.textSecondary },
}));
