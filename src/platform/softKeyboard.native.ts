/*
 * Tells components whether the on-screen keyboard is open and how high it is. Visibility starts
 * from the keyboard's current state and then follows its events, while the height comes from the
 * library's own state.
 */
import { useEffect, useState } from 'react';
import { KeyboardController, KeyboardEvents, useKeyboardState } from 'react-native-keyboard-controller';
import type { KeyboardEventSource } from './softKeyboard';

export { KeyboardProvider } from 'react-native-keyboard-controller';
export type { KeyboardEventSource };

export const keyboardEvents: KeyboardEventSource = KeyboardEvents;

export function isKeyboardOpen(): boolean {
  return KeyboardController.isVisible();
}

/** The library's own hook would report a closing only at its end. */
export function useKeyboardVisible(): boolean {
  // Passed as a function, so that React asks for the state at mount and not at each render.
  const [visible, setVisible] = useState(isKeyboardOpen);
  useEffect(() => {
    const subscriptions = [
      keyboardEvents.addListener('keyboardWillShow', () => setVisible(true)),
      keyboardEvents.addListener('keyboardWillHide', () => setVisible(false)),
      // For a component that mounts while the keyboard is already closing.
      keyboardEvents.addListener('keyboardDidHide', () => setVisible(false)),
    ];
    // Without this, each mount would leave three listeners behind.
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  }, []);
  return visible;
}

/**
 * The library's hook runs even when `enabled` is false, since hooks must be called in the same
 * order at each render. An open keyboard of height 300 gives 300 if enabled and 0 if not.
 */
export function useSoftKeyboardHeight(enabled: boolean): number {
  const height = useKeyboardState((keyboard) => (keyboard.isVisible ? keyboard.height : 0));
  return enabled ? height : 0;
}
