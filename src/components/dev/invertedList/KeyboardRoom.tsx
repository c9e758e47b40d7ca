/**
 * A list above an input, with several ways to make room for the soft keyboard. Browsers don't report the
 * keyboard, so there the list fills its parent.
 */
import type { ReactElement, ReactNode } from 'react';
import { View } from 'react-native';

export type PaddingMethod = 'animated' | 'non-animated' | 'header-footer';

export type KeyboardRoomProps = {
  method: PaddingMethod;
  /** `header` is used instead of a padding. */
  list: (header?: ReactElement) => ReactNode;
  children: ReactNode;
};

const FILL = { flex: 1, minHeight: 0 };

export function KeyboardRoom({ list, children }: KeyboardRoomProps) {
  return (
    <View style={FILL}>
      <View style={FILL}>{list()}</View>
      {children}
    </View>
  );
}
