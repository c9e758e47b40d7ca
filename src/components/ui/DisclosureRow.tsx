/** A line that folds and unfolds what lies below it. */
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { touchSize } from './hitArea';
import { Icon } from './icons/Icon';
import { PlainPressable } from './PlainPressable';
import { Text } from './Text';

export function DisclosureRow({
  label,
  isOpen,
  onPress,
  style,
  labelStyle,
  labelLines = 1,
  testID,
}: {
  label: string;
  isOpen: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  labelStyle?: StyleProp<TextStyle>;
  labelLines?: number;
  testID?: string;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable
      aria-expanded={isOpen}
      feedback="fill"
      onPress={onPress}
      style={[styles.line, style]}
      testID={testID}
    >
      <Icon name={isOpen ? 'chevron-down' : 'chevron-forward'} size={ui.space[4]} color={textSecondary} />
      <Text numberOfLines={labelLines} style={[styles.label, labelStyle]}>
        {label}
      </Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  line: {
    minHeight: touchSize(ui.control.default),
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
  },
  label: { ...ui.type.caption, flexShrink: 1, color: theme.colors.textSecondary },
}));
