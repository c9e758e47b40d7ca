import { type ReactNode, useRef } from 'react';
import { type ColorValue, Pressable, type StyleProp, type View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { touchSlop } from './hitArea';
import { hoverFill } from './hoverFill';
import { Icon, type IconName, type NamedIcon } from './icons/Icon';
import { useInactiveButton } from './useInactiveButton';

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
  const button = useRef<View>(null);
  const disabledProp = useInactiveButton(button, disabled);
  return (
    <Pressable
      ref={button}
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabledProp}
      tabIndex={disabled ? -1 : 0}
      hitSlop={hitSlop}
      onPress={disabled ? undefined : onPress}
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
