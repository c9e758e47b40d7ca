import type { InputKeyEvent } from '@/components/ui/MultiTextInput';

/** What a key does in a field that is submitted with Enter. One that clears the field has no effect of its own. */
export function reportInputKey(
  { key, shiftKey }: Pick<InputKeyEvent, 'key' | 'shiftKey'>,
  text: string,
): { label: string; clears: boolean } {
  const submits = key === 'Enter' && !shiftKey && text.trim() !== '';
  return { label: shiftKey ? `${key} + Shift` : key, clears: submits || key === 'Escape' };
}
