/** Hides the text of a field as soon as it is a secret, also while the user types. */
import { type RefObject, useEffect, useRef } from 'react';
import type { TextInput, TextInputProps } from 'react-native';

type HidingField = Pick<TextInputProps, 'secureTextEntry' | 'onChange' | 'onFocus'>;

export function useHidingField(field: RefObject<TextInput | null>, isSecret: boolean): HidingField {
  const cursor = useRef<[number | null, number | null]>(null);
  // After the library's own effect, which puts the cursor where it was before the last key.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the cursor only moves when the field changes its type
  useEffect(() => {
    const input: unknown = field.current;
    if (!cursor.current || !(input instanceof HTMLInputElement)) return;
    if (document.activeElement === input) input.setSelectionRange(...cursor.current);
  }, [field, isSecret]);
  return {
    secureTextEntry: isSecret,
    onChange: () => {
      const input: unknown = field.current;
      if (input instanceof HTMLInputElement) cursor.current = [input.selectionStart, input.selectionEnd];
    },
  };
}
