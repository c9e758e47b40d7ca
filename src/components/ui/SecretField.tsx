/** A field for a secret. Nothing on this device may learn, correct or keep what is typed. */
import { TextField, type TextFieldProps } from './FormField';

export function SecretField(props: TextFieldProps) {
  return (
    <TextField
      accessibilityLabel={props.placeholder}
      secureTextEntry
      textContentType="password"
      // A browser must not keep it either.
      autoComplete="off"
      autoCapitalize="none"
      autoCorrect={false}
      spellCheck={false}
      returnKeyType="done"
      {...props}
    />
  );
}
