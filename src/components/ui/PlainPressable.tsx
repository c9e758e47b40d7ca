/**
 * A pressable for content that brings its own look. It adds a role, feedback under pointer and finger, and a
 * focus ring.
 */
import { type ReactNode, type Ref, use, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import {
  type GestureResponderEvent,
  Pressable,
  type PressableProps,
  type StyleProp,
  type View,
  type ViewStyle,
} from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { viewElement } from '@/platform/viewElement';
import { chosenState } from './chosenState';
import { hoverFill, hoverStyle } from './hoverFill';
import { isSecondTap } from './layer/doubleClicks';
import { UnfoldingContext } from './unfolding';
import { useInactiveButton } from './useInactiveButton';

type PressableRole = 'button' | 'link' | 'tab' | 'radio' | 'checkbox';

export type PlainPressableProps = Omit<
  PressableProps,
  'role' | 'accessibilityRole' | 'onPress' | 'style' | 'children'
> & {
  /** If undefined, the content is plain: it has no role and no feedback, and is not dimmed as `disabled` would be. */
  onPress: (() => void) | undefined;
  role?: PressableRole;
  /**
   * "dim" suits text, glyphs and pictures. "fill" suits rows and chips: it colours the background, and keeps the focus
   * ring inside, where a card does not clip it. "select" is "fill" in the colour of a selected row, as in the sidebar.
   */
  feedback?: 'dim' | 'fill' | 'select';
  /** Added to the style while it is pressed, for a surface whose colours are not the theme's. */
  pressedStyle?: StyleProp<ViewStyle>;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
  ref?: Ref<View>;
};

type KeyEvent = {
  key: string;
  repeat: boolean;
  target: unknown;
  currentTarget: unknown;
  preventDefault(): void;
};

export function PlainPressable({
  onPress,
  role = 'button',
  feedback = 'dim',
  disabled,
  pressedStyle,
  style,
  ref,
  'aria-selected': selected,
  ...rest
}: PlainPressableProps) {
  const isActive = !!onPress && !disabled;
  const element = useRef<View>(null);
  const hasRole = !!onPress || !!disabled;
  // biome-ignore lint/correctness/useExhaustiveDependencies: in browsers another role is another element.
  useImperativeHandle<View | null, View | null>(ref, () => element.current, [hasRole, role]);
  const isOffButton = !!onPress && !!disabled && role === 'button';
  const disabledProp = useInactiveButton(element, isOffButton);
  useLayoutEffect(() => {
    // `Pressable` marks plain content as disabled, and screen readers then call the buttons in it disabled, too.
    if (!hasRole) viewElement(element.current)?.removeAttribute('aria-disabled');
  }, [hasRole]);
  const noteUnfolding = use(UnfoldingContext);
  const press = (event?: GestureResponderEvent) => {
    if (!isActive || isSecondTap(event, rest)) return;
    if (rest['aria-expanded'] !== undefined) noteUnfolding?.();
    onPress?.();
  };

  // React Native for Web handles Space only for buttons, and leaves Enter on a link to a missing anchor
  // element.
  const onKeyDown = (event: KeyEvent) => {
    if (event.key !== (role === 'link' ? 'Enter' : ' ') || event.target !== event.currentTarget) return;
    event.preventDefault();
    if (!event.repeat) press();
  };

  return (
    <Pressable
      {...(isActive && role !== 'button' && { onKeyDown })}
      {...(selected !== undefined &&
        (role === 'button' ? chosenState(selected) : { 'aria-selected': selected }))}
      // Key handlers of the caller, such as those of `useChoiceKeys`, replace the one above.
      {...rest}
      role={hasRole ? role : undefined}
      ref={element}
      disabled={isOffButton ? disabledProp : !isActive}
      {...(isOffButton && { tabIndex: rest['aria-busy'] ? 0 : -1 })}
      onPress={press}
      style={({ pressed }) => [
        styles.focusRing(feedback !== 'dim'),
        disabled && styles.disabled,
        isOffButton && styles.off,
        style,
        isActive && (pressed ? [pressedStyles[feedback], pressedStyle] : hoverStyles[feedback]),
      ]}
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  focusRing: (inside: boolean) => ({
    outlineOffset: inside ? -2 : 2,
    _web: {
      '_focus-visible': {
        outlineStyle: 'solid',
        outlineWidth: 2,
        outlineColor: theme.colors.overlay.focusRing,
      },
    },
  }),
  disabled: { opacity: 0.5 },
  off: { cursor: 'auto' },
}));

const hoverStyles = StyleSheet.create((theme) => ({
  dim: { ...hoverStyle({ opacity: 0.8 }) },
  fill: { ...hoverFill(theme.colors.surfacePressed) },
  select: { ...hoverFill(theme.colors.surfaceSelected) },
}));

const pressedStyles = StyleSheet.create((theme) => ({
  dim: { opacity: 0.6 },
  fill: { backgroundColor: theme.colors.surfacePressed },
  select: { backgroundColor: theme.colors.surfaceSelected },
}));
