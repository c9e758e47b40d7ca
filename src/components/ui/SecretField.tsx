/** A field for a secret. Nothing on this device may learn, correct or keep what is typed. */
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
      // A browser must not keep it either.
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
