/** Lets a single-line field take a pasted text of several lines, such as a private key: browsers would join the lines. */
import { type RefObject, useEffect } from 'react';
import type { TextInput } from 'react-native';

/** Replaces each line break, which such a field can't hold. */
const BREAK_MARK = '\u2028';

export const toFieldText = (text: string) => text.replaceAll('\n', BREAK_MARK);
export const fromFieldText = (text: string) => text.replaceAll(BREAK_MARK, '\n');

export function usePastedLines(input: RefObject<TextInput | null>): void {
  useEffect(() => {
    const field: unknown = input.current;
    if (!(field instanceof HTMLInputElement)) return;
    const onPaste = (event: ClipboardEvent) => {
      const text = event.clipboardData?.getData('text/plain').replace(/\r\n?/g, '\n') ?? '';
      // A single line loses the break that was copied with it.
      if (!text.trim().includes('\n')) return;
      // Inserted as if typed, so that the field reports the change and can undo it.
      if (document.execCommand('insertText', false, toFieldText(text))) event.preventDefault();
    };
    field.addEventListener('paste', onPaste);
    return () => field.removeEventListener('paste', onPaste);
  }, [input]);
}
