import type { ReactNode } from 'react';
import { type ColorValue, Pressable, type StyleProp, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { touchSlop } from './hitArea';
import { hoverFill } from './hoverFill';
import { Icon, type IconName, type NamedIcon } from './icons/Icon';

/** A pressable glyph without a background, for bars. */
export function IconButton({
  icon,
  label,
  onPress,
  size = 20,
  color,
  disabled = false,
  hitSlop = touchSlop(ui.control.compact),
  style,
  children,
  testID,
}: {
  icon: IconName | NamedIcon;
  /** For screen readers. */
  label: string;
  onPress: () => void;
  size?: number;
  color?: ColorValue;
  disabled?: boolean;
  hitSlop?: number;
  style?: StyleProp<ViewStyle>;
  /** Drawn over the glyph, such as a badge. */
  children?: ReactNode;
  testID?: string;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      hitSlop={hitSlop}
      onPress={onPress}
      style={({ pressed }) => [styles.button, style, (pressed || disabled) && styles.dimmed]}
      testID={testID}
    >
      <Icon name={icon} size={size} color={color ?? colors.text} />
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  button: {
    minWidth: ui.control.compact,
    minHeight: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
    ...hoverFill(theme.colors.accent.subtle),
  },
  dimmed: { opacity: 0.5 },
}));
