/**
 * The first click of a double click may open or close a dialog, or a page. In browsers, the second would then press what
 * lies there by now, unread.
 */
import type { GestureResponderEvent } from 'react-native';
import { afterFrame } from '@/utils/afterFrame';

/**
 * Marks a button that a double click presses only once, since a press sends something. Each press of any other counts, as on
 * the keys of a calculator.
 */
export const PRESSED_ONCE = { dataSet: { once: 'press' } };

const BUTTONS = 'button,a,[tabindex]';
/** As long as Android waits for the second tap. Whoever ticks one row after the other, where each moves up, taps more slowly. */
const DOUBLE_TAP_MS = 300;
/** How far from each other the two taps of a double tap may be, in points. */
const SAME_PLACE = 24;

/** The last click that was not the second of a double click. */
let first: { button: unknown; x: number; y: number; shownAt: number } | undefined;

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
  const isMeant = button === first?.button && !button?.hasAttribute('data-once');
  if (!isMeant && isSecond(event)) {
    event.stopPropagation();
    event.preventDefault();
    return;
  }
  noteFirst(button, x, y);
}

/**
 * On phones, where a tap reaches no document, buttons ask before a press. Only those with a mark from above drop the second
 * of a double tap: in a list that moves up, quick taps in one place mean several rows. `props` are those of the button.
 * Presses of screen readers have no place, and always count.
 */
export function isSecondTap(event: GestureResponderEvent | undefined, props: object): boolean {
  if (typeof document !== 'undefined' || !event) return false;
  const { currentTarget: button, nativeEvent } = event;
  const { pageX: x, pageY: y } = nativeEvent;
  const isOnce = 'dataSet' in props && props.dataSet === PRESSED_ONCE.dataSet;
  if (isOnce && isDoubleTap(performance.now(), x, y)) return true;
  noteFirst(button, x, y);
  return false;
}

function noteFirst(button: unknown, x: number, y: number): void {
  const click = { button, x, y, shownAt: Number.POSITIVE_INFINITY };
  first = click;
  afterFrame(() => {
    click.shownAt = performance.now();
  });
}

/** Browsers count the clicks of a mouse, but not all of them those of a finger. Those of keys and screen readers count as 0. */
function isSecond(event: MouseEvent): boolean {
  const isFinger = event instanceof PointerEvent && event.pointerType === 'touch';
  if (!isFinger) return event.detail === 2;
  return event.detail > 0 && isDoubleTap(event.timeStamp, event.clientX, event.clientY);
}

function isDoubleTap(at: number, x: number, y: number): boolean {
  return (
    !!first &&
    // A busy device shows late what the first click has done.
    at - first.shownAt < DOUBLE_TAP_MS &&
    Math.hypot(x - first.x, y - first.y) <= SAME_PLACE
  );
}
