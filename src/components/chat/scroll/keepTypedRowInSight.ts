/**
 * Keeps the row in which the user types in sight with its buttons, such as a message that is being edited. A soft keyboard
 * makes the list lower, and browsers then scroll no further than to the caret.
 */
import { isKeyboardOpen } from '@/platform/softKeyboard';
import type { StickToBottom } from './stickToBottom';

/** At least the last line of the text is to stay above the buttons. */
const LINE_PX = 24;

export function keepTypedRowInSight(list: HTMLElement, stick: StickToBottom<HTMLElement>): () => void {
  const reveal = () => {
    const field = document.activeElement;
    // The text must not move while a pointer selects some of it.
    if (!(field instanceof HTMLTextAreaElement) || field.matches(':active')) return;
    const row = field.closest('[data-anchor-key]');
    if (!row || !list.contains(row)) return;
    const { scrollPaddingTop, scrollPaddingBottom } = getComputedStyle(list);
    const room =
      list.clientHeight - Number.parseFloat(scrollPaddingTop) - Number.parseFloat(scrollPaddingBottom);
    const belowField = row.getBoundingClientRect().bottom - field.getBoundingClientRect().bottom;
    const isCaretLast = field.selectionEnd === field.value.length;
    const { scrollTop } = list;
    if (row.clientHeight <= room) row.scrollIntoView({ block: 'nearest' });
    // Of a row that is too tall, the part with the caret stays in sight.
    else if (isCaretLast && belowField + LINE_PX < room) row.scrollIntoView({ block: 'end' });
    if (list.scrollTop === scrollTop) return;
    // The list may be near its end now, and would follow an answer away from the row.
    stick.judgeScroll();
    stick.releaseFollowing();
  };

  // Once the row has the height of the text.
  const revealLater = () => requestAnimationFrame(reveal);
  // Without a keyboard, whoever has scrolled on while they edit stays there when the composer grows.
  const sizes = new ResizeObserver(() => isKeyboardOpen() && reveal());
  sizes.observe(list);
  list.addEventListener('focusin', revealLater);
  list.addEventListener('input', revealLater);
  return () => {
    sizes.disconnect();
    list.removeEventListener('focusin', revealLater);
    list.removeEventListener('input', revealLater);
  };
}
