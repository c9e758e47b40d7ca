import type { ReactNode } from 'react';
import { type EdgeInsets, useSafeAreaInsets } from 'react-native-safe-area-context';

export type ModalSafeAreaProps = { children: (insets: EdgeInsets) => ReactNode };

/** Hands its content what a full-screen dialog must keep clear. Phones draw one in a window of its own, and measure that anew. */
export function ModalSafeArea({ children }: ModalSafeAreaProps) {
  return children(useSafeAreaInsets());
}
