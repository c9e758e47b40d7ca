/** Selecting text with a finger, by the platform's own handles. */

const byFinger = typeof matchMedia === 'function' && matchMedia('(pointer: coarse)').matches;

/** Under a mouse, text is selected by dragging over it, and a long press means nothing. */
export function selectsTextByLongPress(): boolean {
  return byFinger;
}

/** False leaves it to the caller to set the field's selection. */
export async function beginNativeTextSelection(field: unknown, start: number, end: number): Promise<boolean> {
  if (typeof HTMLTextAreaElement === 'undefined' || !(field instanceof HTMLTextAreaElement)) return false;
  field.setSelectionRange(start, end);
  return true;
}
