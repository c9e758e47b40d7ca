/**
 * The first click of a double click may open or close a dialog, or a page. In browsers, the second would then press what
 * lies there by now, unread.
 */
import { afterFrame } from '@/utils/afterFrame';

/** Marks a button that a double click presses only once, since a press sends something. */
export const PRESSED_ONCE: object = { dataSet: { once: 'press' } };
/** The same for a button that may also count something up: a finger that taps it again and again means each tap. */
export const CLICKED_ONCE: object = { dataSet: { once: 'click' } };

const BUTTONS = 'button,a,[tabindex]';
/** Phones themselves wait less for the second tap. */
const DOUBLE_TAP_MS = 400;
/** How far from each other the two taps of a double tap may be, in points. */
const SAME_PLACE = 24;

/** The last click that was not the second of a double click. */
let first: { button: Element | null; x: number; y: number; shownAt: number } | undefined;

if (typeof document !== 'undefined') {
  document.addEventListener('click', dropSecondClick, { capture: true });
  // Between the two clicks of a double click, nobody opens a menu.
  document.addEventListener('contextmenu', forgetFirst, { capture: true });
}

function forgetFirst(): void {
  first = undefined;
}

function dropSecondClick(event: MouseEvent): void {
  const { target, clientX: x, clientY: y } = event;
  const button = target instanceof Element ? target.closest(BUTTONS) : null;
  const once = button === first?.button ? button?.getAttribute('data-once') : 'press';
  if (once && isSecond(event, once === 'press')) {
    event.stopPropagation();
    event.preventDefault();
    return;
  }
  const click = { button, x, y, shownAt: Number.POSITIVE_INFINITY };
  first = click;
  afterFrame(() => {
    click.shownAt = performance.now();
  });
}

/** Browsers count the clicks of a mouse, but not all of them those of a finger. Those of keys and screen readers count as 0. */
function isSecond(event: MouseEvent, countsFingers: boolean): boolean {
  const isFinger = event instanceof PointerEvent && event.pointerType === 'touch';
  if (isFinger && !countsFingers) return false;
  if (!isFinger || event.detail !== 1 || !first) return event.detail === 2;
  return (
    // A busy device shows late what the first click has done.
    event.timeStamp - first.shownAt < DOUBLE_TAP_MS &&
    Math.hypot(event.clientX - first.x, event.clientY - first.y) <= SAME_PLACE
  );
}
