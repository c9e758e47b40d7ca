import { type RefObject, useState } from 'react';
import type { TextInput } from 'react-native';
import { platformName } from './runningApp';

/** iOS empties a field with the next key if it was hidden while the user typed. There it waits until the field is left. */
export function useHidingField(_field: RefObject<TextInput | null>, isSecret: boolean) {
  const [whileTyping, setWhileTyping] = useState<boolean | null>(null);
  return {
    secureTextEntry: whileTyping ?? isSecret,
    onFocus: () => setWhileTyping(platformName() === 'ios' ? isSecret : null),
    onBlur: () => setWhileTyping(null),
  };
}
