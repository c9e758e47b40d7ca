import { closeMessageSelection } from './messageSelectionStore';

/**
 * Closes the message selection when the reader scrolls `list`, and returns the function that stops this. A scroll event
 * alone may come from the list keeping its place, and a moving finger alone may be dragging a selection handle.
 */
export function closeSelectionOnDrag(list: HTMLElement): () => void {
  const listening = new AbortController();
  const on = (type: keyof HTMLElementEventMap, listener: () => void) =>
    list.addEventListener(type, listener, { passive: true, signal: listening.signal });
  let isFingerMoving = false;

  on('touchmove', () => {
    isFingerMoving = true;
  });
  for (const type of ['touchend', 'touchcancel'] as const) {
    on(type, () => {
      isFingerMoving = false;
    });
  }
  on('scroll', () => {
    if (isFingerMoving) closeMessageSelection();
  });
  on('wheel', () => closeMessageSelection());
  return () => listening.abort();
}
