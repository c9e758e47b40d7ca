/** The row at the end of a list that loads more of it. */
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ActivityIndicator } from './ActivityIndicator';
import { Icon } from './icons/Icon';
import { PlainPressable } from './PlainPressable';
import { Text } from './Text';

export function MoreRow({
  label,
  loading = false,
  failed = false,
  onPress,
  testID,
}: {
  label: string;
  loading?: boolean;
  /** Whether the last attempt failed. The label then says so and offers another one. */
  failed?: boolean;
  onPress: () => void;
  testID?: string;
}) {
  const { textSecondary, status } = useUnistyles().theme.colors;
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
      {failed && !loading && <Icon name="alert-circle-outline" size={ui.space[4]} color={status.error} />}
      <Text style={styles.label}>{label}</Text>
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
}));
