import type { InputKeyEvent } from '@/components/ui/MultiTextInput';

/**
 * Describes what a key does in an input that is submitted with Enter. A key that clears the input has no
 * further effect.
 */
export function reportInputKey(
  { key, shiftKey }: Pick<InputKeyEvent, 'key' | 'shiftKey'>,
  text: string,
): { label: string; clears: boolean } {
  const submits = key === 'Enter' && !shiftKey && text.trim() !== '';
  return { label: shiftKey ? `${key} + Shift` : key, clears: submits || key === 'Escape' };
}
