/** A scroll view that keeps the focused input clear of the soft keyboard. Browsers do so by themselves. */
import type { Ref } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';

export type KeyboardScrollProps = ScrollViewProps & {
  ref?: Ref<ScrollView>;
  /** Distance between the focused input and the keyboard, in points. */
  bottomOffset: number;
};

export function KeyboardScroll({ bottomOffset: _, ...rest }: KeyboardScrollProps) {
  return <ScrollView {...rest} />;
}
