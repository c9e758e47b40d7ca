/** An input for a secret. It switches off whatever on this device could learn, correct or save what is typed. */
import { useImperativeHandle, useRef } from 'react';
import type { TextInput } from 'react-native';
import { fromFieldText, toFieldText, usePastedLines } from '@/platform/pastedLines';
import { TextField, type TextFieldProps } from './FormField';

export function SecretField({ ref, value = '', onChangeText, ...rest }: TextFieldProps) {
  const field = useRef<TextInput>(null);
  useImperativeHandle<TextInput | null, TextInput | null>(ref, () => field.current, []);
  usePastedLines(field);
  return (
    <TextField
      accessibilityLabel={rest.placeholder}
      secureTextEntry
      textContentType="password"
      // This keeps browsers from saving it.
      autoComplete="off"
      autoCapitalize="none"
      autoCorrect={false}
      spellCheck={false}
      returnKeyType="done"
      {...rest}
      ref={field}
      value={toFieldText(value)}
      onChangeText={(text) => onChangeText?.(fromFieldText(text))}
    />
  );
}
