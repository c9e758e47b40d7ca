import { KeyboardController, KeyboardEvents, useKeyboardState } from 'react-native-keyboard-controller';
import type { KeyboardEventSource } from './softKeyboard';

export { KeyboardProvider } from 'react-native-keyboard-controller';
export type { KeyboardEventSource };

export const keyboardEvents: KeyboardEventSource = KeyboardEvents;

export function isKeyboardOpen(): boolean {
  return KeyboardController.isVisible();
}

export function useSoftKeyboardHeight(enabled: boolean): number {
  const height = useKeyboardState((keyboard) => (keyboard.isVisible ? keyboard.height : 0));
  return enabled ? height : 0;
}
