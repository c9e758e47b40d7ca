/** A field for an address, a key or the id of a model, which nothing may complete or correct. */
import { FormField, TextField, type TextFieldProps } from '@/components/ui/FormField';

export type ProfileFieldProps = TextFieldProps & { label: string };

export function ProfileField({ label, ...field }: ProfileFieldProps) {
  return (
    <FormField label={label}>
      <TextField
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        // Browsers store what they complete, and a key may be typed here.
        autoComplete="off"
        {...field}
      />
    </FormField>
  );
}
