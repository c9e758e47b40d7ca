/** Fills its parent down to the top of the soft keyboard. */
import { type ReactNode, useEffect } from 'react';
import { View } from 'react-native';
import { useWindowValue } from '@/hooks/useWindowValue';
import { coveredHeight } from '@/platform/fullWindow';
import { composerKeyboardPadding } from './composerKeyboardPadding';

export type AboveKeyboardProps = {
  /** The parent's own bottom padding. */
  safeBottom: number;
  /** The height of a tab bar below the parent. */
  reservedBelow: number;
  children: ReactNode;
};

const FILL = { flex: 1, minHeight: 0 };

/** A phone's browser shows the keyboard over the page, and scrolls the page until the focused input is visible. */
export function AboveKeyboard({ safeBottom, reservedBelow, children }: AboveKeyboardProps) {
  const keyboardHeight = useWindowValue(coveredHeight);
  const keyboardVisible = keyboardHeight > 0;
  // Here, the input moves up instead, so the page scrolls back.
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
