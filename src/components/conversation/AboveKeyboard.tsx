/** Fills its parent down to the top of the soft keyboard. In a browser the window itself ends there. */
import type { ReactNode } from 'react';

export type AboveKeyboardProps = {
  /** The parent's own bottom padding. */
  safeBottom: number;
  /** What a tab bar keeps free below the parent. */
  reservedBelow: number;
  children: ReactNode;
};

export function AboveKeyboard({ children }: AboveKeyboardProps) {
  return children;
}
