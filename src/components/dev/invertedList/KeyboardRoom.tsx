/** A list above an input, and the ways in which the list makes room for the soft keyboard. Browsers tell of none. */
import type { ReactElement, ReactNode } from 'react';
import { View } from 'react-native';

export type PaddingMethod = 'animated' | 'non-animated' | 'header-footer';

export type KeyboardRoomProps = {
  method: PaddingMethod;
  /** The header stands in for a padding. */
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
