/** The on-screen keyboard. Browsers report nothing about it: they shrink the window instead. */
import { type ReactNode, useSyncExternalStore } from 'react';
import { Dimensions } from 'react-native';
import { coveredHeight, isPageLowered } from './fullWindow';

export type KeyboardEventSource = {
  addListener(
    event: 'keyboardWillShow' | 'keyboardWillHide' | 'keyboardDidShow' | 'keyboardDidHide',
    listener: () => void,
  ): { remove(): void };
};

/** Unlike React Native's own events, these announce a movement before it begins on Android too. */
export const keyboardEvents: KeyboardEventSource = { addListener: () => ({ remove() {} }) };

export function isKeyboardOpen(): boolean {
  return coveredHeight() > 0 || isPageLowered();
}

/** Changes as the keyboard begins to move. */
export function useKeyboardVisible(): boolean {
  return useSyncExternalStore(onResize, isKeyboardOpen, isKeyboardOpen);
}

function onResize(listener: () => void): () => void {
  const subscription = Dimensions.addEventListener('change', listener);
  return () => subscription.remove();
}

/** The height at which the keyboard comes to rest; 0 while it is closed or the hook is not enabled. */
export function useSoftKeyboardHeight(_enabled: boolean): number {
  return 0;
}

export function KeyboardProvider({ children }: { children: ReactNode }): ReactNode {
  return children;
}
