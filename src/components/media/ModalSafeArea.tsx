import type { ReactNode } from 'react';
import { type EdgeInsets, useSafeAreaInsets } from 'react-native-safe-area-context';

export type ModalSafeAreaProps = { children: (insets: EdgeInsets) => ReactNode };

/**
 * Provides the safe area within a full-screen dialog. On phones, the dialog has its own window, where the area is
 * measured again.
 */
export function ModalSafeArea({ children }: ModalSafeAreaProps) {
  return children(useSafeAreaInsets());
}
