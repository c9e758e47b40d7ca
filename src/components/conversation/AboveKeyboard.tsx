/** Fills its parent down to the top of the soft keyboard. */
import { type ReactNode, useEffect } from 'react';
import { View } from 'react-native';
import { useWindowValue } from '@/hooks/useWindowValue';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { composerKeyboardPadding } from './composerKeyboardPadding';

export type AboveKeyboardProps = {
  /** The parent's own bottom padding. */
  safeBottom: number;
  /** What a tab bar keeps free below the parent. */
  reservedBelow: number;
  children: ReactNode;
};

const FILL = { flex: 1, minHeight: 0 };
/** What is less comes from the browser's own bars. */
const KEYBOARD_MIN_HEIGHT = 100;

/** A phone's browser lays the keyboard over the page, and shifts the page until the focused input is in sight. */
export function AboveKeyboard({ safeBottom, reservedBelow, children }: AboveKeyboardProps) {
  const keyboardHeight = useWindowValue(({ height }) => coveredHeight(height));
  const keyboardVisible = keyboardHeight > 0;
  // Here the input moves up instead, and the page goes back to its place.
  useEffect(() => {
    if (keyboardVisible) window.scrollTo(0, 0);
  }, [keyboardVisible]);
  const paddingBottom = composerKeyboardPadding({
    keyboardVisible,
    keyboardHeight,
    safeBottom,
    reservedBelow,
  });
  return <View style={[FILL, { paddingBottom }]}>{children}</View>;
}

function coveredHeight(visibleHeight: number): number {
  if (isDesktopWeb()) return 0;
  const covered = document.documentElement.clientHeight - visibleHeight;
  return covered >= KEYBOARD_MIN_HEIGHT ? covered : 0;
}
