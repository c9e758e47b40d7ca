/** The row at the end of a list that loads more of it. */
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ActivityIndicator } from './ActivityIndicator';
import { PlainPressable } from './PlainPressable';
import { Text } from './Text';

export function MoreRow({
  label,
  loading = false,
  failed = false,
  isLink = false,
  onPress,
  testID,
}: {
  label: string;
  loading?: boolean;
  /** Whether the last attempt failed. The label then says so and offers another one. */
  failed?: boolean;
  /** Gives the label the colour of links. */
  isLink?: boolean;
  onPress: () => void;
  testID?: string;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable
      feedback="fill"
      aria-busy={loading}
      disabled={loading}
      onPress={onPress}
      style={styles.row}
      testID={testID}
    >
      {loading && <ActivityIndicator size="small" color={textSecondary} />}
      <Text style={[styles.label, isLink && styles.link, failed && !loading && styles.failed]}>{label}</Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: ui.control.input,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[2],
    paddingVertical: ui.space[2],
    paddingHorizontal: ui.space[4],
    borderRadius: ui.radius.control,
  },
  label: {
    ...ui.type.label,
    ...semiBoldText(),
    flexShrink: 1,
    textAlign: 'center',
    color: theme.colors.text,
  },
  link: { color: theme.colors.ink.textLink },
  failed: { color: theme.colors.ink.warningCritical },
}));
