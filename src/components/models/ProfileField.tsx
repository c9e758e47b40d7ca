/** An input for an address, a key or a model id, without completion and correction. */
import { FormField, TextField, type TextFieldProps } from '@/components/ui/FormField';

export type ProfileFieldProps = TextFieldProps & { label?: string };

export function ProfileField({ label, ...field }: ProfileFieldProps) {
  return (
    <FormField label={label}>
      <TextField
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        // Browsers save what they complete, and this may be a key.
        autoComplete="off"
        {...field}
      />
    </FormField>
  );
}
