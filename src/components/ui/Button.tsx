import { memo, type ReactNode, useRef, useState } from 'react';
import {
  Pressable,
  type PressableProps,
  type StyleProp,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { runAction } from '@/hooks/useAction';
import { useFocusVisible } from '@/hooks/useFocusVisible';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ActivityIndicator } from './ActivityIndicator';
import {
  type ButtonSize,
  type ButtonVariant,
  buttonBox,
  buttonHeight,
  buttonLabelType,
  buttonLook,
  isLongLabel,
} from './buttonLook';
import { chosenState } from './chosenState';
import { touchSlop } from './hitArea';
import { Text } from './Text';
import { useInactiveButton } from './useInactiveButton';
import { whilePending } from './whilePending';

export { buttonTextInset } from './buttonLook';

export type ButtonProps = {
  label?: ReactNode;
  leading?: ReactNode;
  trailing?: ReactNode;
  iconOnly?: boolean;
  /** Required where the label is not a string. */
  accessibilityLabel?: string;
  accessibilityHint?: string;
  /** Whether this is the chosen one of several buttons. `variant` alone decides its look. */
  selected?: boolean;
  variant?: ButtonVariant;
  size?: ButtonSize;
  disabled?: boolean;
  /** When given, it alone decides whether the button shows as busy. */
  loading?: boolean;
  grow?: boolean;
  onPress?: () => void;
  /** Keeps the button busy until the promise settles, and shows a rejection or a refusal in an alert. Ignored beside `onPress`. */
  action?: () => Promise<unknown>;
  testID?: string;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  hitSlop?: PressableProps['hitSlop'];
  focusVisibleRing?: boolean;
};

export const Button = memo(function Button({
  label,
  leading,
  trailing,
  iconOnly = false,
  accessibilityLabel,
  accessibilityHint,
  selected,
  variant = 'primary',
  size = 'default',
  disabled = false,
  loading,
  grow = false,
  onPress,
  action,
  testID,
  style,
  textStyle,
  hitSlop,
  focusVisibleRing = false,
}: ButtonProps) {
  const { theme } = useUnistyles();
  const [pending, setPending] = useState(false);
  const element = useRef<View>(null);
  const focusVisible = useFocusVisible(element, focusVisibleRing);

  const busy = loading ?? pending;
  const inactive = disabled || busy;
  const disabledProp = useInactiveButton(element, inactive);
  const longLabel = isLongLabel(label);
  const look = buttonLook(theme.colors, variant);

  const press = () => {
    if (inactive) return;
    if (onPress) onPress();
    else if (action) void whilePending(() => runAction(action), setPending);
  };

  const content = (
    <>
      {leading}
      {label != null && (
        <Text
          style={[
            styles.label,
            buttonLabelType(size),
            { color: look.label },
            longLabel && styles.longLabel,
            textStyle,
          ]}
        >
          {label}
        </Text>
      )}
      {trailing}
    </>
  );

  return (
    <Pressable
      ref={element}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel ?? (typeof label === 'string' ? label : undefined)}
      accessibilityHint={accessibilityHint}
      aria-busy={busy}
      {...chosenState(selected)}
      disabled={disabledProp}
      tabIndex={disabled && !busy ? -1 : 0}
      hitSlop={hitSlop ?? touchSlop(buttonHeight(size))}
      onPress={press}
      testID={testID}
      style={({ pressed }) => [
        styles.box,
        buttonBox(size, { iconOnly, longLabel }),
        { backgroundColor: look.background, borderColor: look.border },
        focusVisibleRing ? styles.ring(focusVisible) : styles.browserRing,
        { opacity: inactive ? 0.46 : pressed ? 0.76 : 1 },
        inactive && styles.inactive,
        grow && styles.grow,
        style,
      ]}
    >
      {busy ? (
        <>
          {/* The busy button keeps its width: a second click would otherwise hit the button beside it. */}
          <View style={styles.covered}>{content}</View>
          <ActivityIndicator size="small" color={look.label} style={styles.spinner} />
        </>
      ) : (
        content
      )}
    </Pressable>
  );
});

const styles = StyleSheet.create((theme) => ({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[2],
    paddingVertical: ui.space[1],
    minWidth: ui.control.compact,
    maxWidth: '100%',
    borderWidth: StyleSheet.hairlineWidth,
  },
  inactive: { cursor: 'auto' },
  grow: { flex: 1 },
  covered: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[2],
    flexShrink: 1,
    minWidth: 0,
    opacity: 0,
  },
  spinner: { position: 'absolute' },
  // The browser's own ring is hardly visible around a dark button.
  browserRing: {
    outlineOffset: 2,
    _web: {
      // Scrolled into view by the keyboard, the button would otherwise lie at the very edge, which clips the ring.
      scrollMargin: 4,
      '_focus-visible': {
        outlineStyle: 'solid',
        outlineWidth: 2,
        outlineColor: theme.colors.overlay.focusRing,
      },
    },
  },
  ring: (visible: boolean) => ({
    outlineStyle: 'solid',
    outlineWidth: visible ? 2 : 0,
    outlineOffset: 2,
    outlineColor: theme.colors.overlay.focusRing,
  }),
  label: {
    ...semiBoldText(),
    color: theme.colors.text,
    flexShrink: 1,
    minWidth: 0,
    paddingHorizontal: ui.space[1],
    textAlign: 'center',
  },
  longLabel: { width: '100%' },
}));
