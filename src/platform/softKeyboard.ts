/** The on-screen keyboard. Browsers report nothing about it: they shrink the window instead. */
import type { ReactNode } from 'react';

export type KeyboardEventSource = {
  addListener(
    event: 'keyboardWillShow' | 'keyboardWillHide' | 'keyboardDidShow' | 'keyboardDidHide',
    listener: () => void,
  ): { remove(): void };
};

/** Unlike React Native's own events, these announce a movement before it begins on Android too. */
export const keyboardEvents: KeyboardEventSource = { addListener: () => ({ remove() {} }) };

export function isKeyboardOpen(): boolean {
  return false;
}

/** The height at which the keyboard comes to rest; 0 while it is closed or the hook is not enabled. */
export function useSoftKeyboardHeight(_enabled: boolean): number {
  return 0;
}

export function KeyboardProvider({ children }: { children: ReactNode }): ReactNode {
  return children;
}
