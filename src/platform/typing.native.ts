import { Keyboard } from 'react-native';

/** Phones don't tell of each character, but of the keyboard with which the user begins to type. */
export function watchTyping(listener: () => void): void {
  Keyboard.addListener('keyboardDidShow', listener);
}
