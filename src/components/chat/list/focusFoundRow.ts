/**
 * In browsers, the message to which the user has jumped takes the focus, so that screen readers read it out. A field in
 * which something is written keeps it.
 */
export function focusFoundRow(rowId: string): void {
  if (typeof document === 'undefined') return;
  const row = [...document.querySelectorAll(`[data-anchor-key="${CSS.escape(rowId)}"]`)].find(
    (element) => element.getClientRects().length > 0,
  );
  const message = row?.querySelector<HTMLElement>('article') ?? row;
  const { activeElement } = document;
  const isWriting = activeElement instanceof HTMLTextAreaElement && activeElement.value !== '';
  if (!(message instanceof HTMLElement) || isWriting) return;
  message.tabIndex = -1;
  // The row is highlighted already.
  message.style.outline = 'none';
  message.focus({ preventScroll: true });
}
