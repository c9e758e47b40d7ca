/** Keeps the resize cursor and prevents selecting text while an edge is dragged, whatever lies under the pointer. */

export const RESIZE_CURSOR_CLASS = 'norvo-sidebar-resize-cursor';

const STYLE_ID = `${RESIZE_CURSOR_CLASS}-style`;

/**
 * May be called repeatedly: the id shows that the style is already there. Without a `document`,
 * nothing happens.
 */
export function ensureResizeCursorStyle(): void {
  if (typeof document === 'undefined' || document.getElementById(STYLE_ID)) return;
  // The rule depends on one class of the root element, so the lock is switched by that class
  // alone, and the style can stay.
  const root = `html.${RESIZE_CURSOR_CLASS}`;
  const textContent = `${root}, ${root} body, ${root} body * {
    cursor: col-resize !important; -webkit-user-select: none !important; user-select: none !important;
  }`;
  document.head.append(Object.assign(document.createElement('style'), { id: STYLE_ID, textContent }));
}

export function beginResizeCursorLock(): void {
  if (typeof document === 'undefined') return;
  ensureResizeCursorStyle();
  document.documentElement.classList.add(RESIZE_CURSOR_CLASS);
}

/**
 * Locks aren't counted: one call ends the lock, however often it was begun. Calling it without a
 * lock does no harm.
 */
export function endResizeCursorLock(): void {
  if (typeof document !== 'undefined') document.documentElement.classList.remove(RESIZE_CURSOR_CLASS);
}
