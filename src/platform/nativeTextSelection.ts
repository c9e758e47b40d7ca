/** Selecting text with a finger, by the platform's own handles. */
import type { TextInput } from 'react-native';

const byFinger = typeof matchMedia === 'function' && matchMedia('(pointer: coarse)').matches;

/** Under a mouse, text is selected by dragging over it, and a long press means nothing. */
export function selectsTextByLongPress(): boolean {
  return byFinger;
}

/** Focuses the field. False leaves it to the caller to set the field's selection. */
export async function beginNativeTextSelection(
  field: TextInput | null,
  start: number,
  end: number,
): Promise<boolean> {
  if (typeof HTMLTextAreaElement === 'undefined' || !(field instanceof HTMLTextAreaElement)) return false;
  // The browser would scroll to the top of a field that is taller than the screen.
  field.focus({ preventScroll: true });
  field.setSelectionRange(start, end);
  keepSelectionUntilNextTouch(field);
  return true;
}

/** A browser that has not seen a long press itself takes the lifted finger for a tap, and would put a caret there. */
function keepSelectionUntilNextTouch(field: HTMLTextAreaElement): void {
  const keep = (event: Event) => event.preventDefault();
  field.addEventListener('mousedown', keep);
  field.addEventListener('pointerdown', () => field.removeEventListener('mousedown', keep), { once: true });
}
