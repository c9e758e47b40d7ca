/**
 * Passes the keyboard's focus on when the control that has it disappears, as the buttons of a deleted row do. Without a
 * focus, keys do nothing, and screen readers begin again at the top of the window.
 */
import { expectsKeys, lastInputModality } from '@/hooks/useFocusVisible';

/** Whoever presses Enter twice would otherwise press the neighbour too. Some pages move the focus themselves meanwhile. */
const PASS_ON_AFTER_MS = 400;
/** Text streams in around these while the user types, and no page takes them away meanwhile. */
const LASTING = 'textarea, iframe, [contenteditable=true]';

/** A control, and where it stands. Browsers keep such a range up to date, also when the control's row is removed. */
export type Place = { control: Element; position: Range };

/** Bubbles from where the control stood, to a view that has a better place for the focus than the neighbour. */
export const FOCUS_LOST = 'focuslost';

let focused: Place | null = null;
const removals = typeof MutationObserver === 'undefined' ? null : new MutationObserver(checkFocused);

if (typeof document !== 'undefined') {
  document.addEventListener('focusin', ({ target }) => followControl(target));
  // During the event, a removed control is still in the document.
  document.addEventListener('focusout', () => queueMicrotask(checkFocused));
}

export function placeOf(control: EventTarget | null): Place | null {
  if (!(control instanceof Element) || !control.isConnected || control === document.body) return null;
  const position = document.createRange();
  position.setStartBefore(control);
  return { control, position };
}

function followControl(target: EventTarget | null): void {
  removals?.disconnect();
  focused = target instanceof Element && target.matches(LASTING) ? null : placeOf(target);
  if (focused) removals?.observe(document.body, { childList: true, subtree: true });
}

function checkFocused(): void {
  if (!focused || document.activeElement === focused.control) return;
  const place = focused;
  // A field that Enter leaves to close the on-screen keyboard may be gone soon after.
  followControl(null);
  if (!place.control.isConnected || place.control.matches(':disabled')) passFocusOn(place);
}

/** Whether the control disappeared together with its page. */
export function isPartOfPage(removed: Element): boolean {
  const root = removed.getRootNode();
  return root instanceof Element && !root.matches('[role=dialog]') && root.querySelector('h1') !== null;
}

/** Lets a view around the lost control focus something, or else focuses the control that now stands in its place. */
export function passFocusOn({ control, position }: Place): void {
  const { ownerDocument: page } = control;
  const isFree = () => page.activeElement === page.body;
  // A dialog that closes is only removed after this.
  queueMicrotask(() => {
    if (!isFree() || !expectsKeys() || !isInSight(position)) return;
    position.startContainer.dispatchEvent(new Event(FOCUS_LOST, { bubbles: true }));
  });
  // The heading of the next page gets the focus.
  if (lastInputModality() !== 'keyboard' || control.isConnected || isPartOfPage(control)) return;
  setTimeout(() => {
    if (isFree()) neighbourOf(position)?.focus({ preventScroll: true });
  }, PASS_ON_AFTER_MS);
}

/** Whoever has scrolled away from the control reads on, and scrolls by keys too. */
function isInSight({ startContainer, startOffset }: Range): boolean {
  const place = document.createRange();
  place.selectNodeContents(
    startContainer.childNodes[startOffset] ?? startContainer.lastChild ?? startContainer,
  );
  const { top, bottom } = place.getBoundingClientRect();
  return bottom >= 0 && top <= window.innerHeight;
}

/** The next control, or else the one before, in the smallest part of the page that still has any. */
function neighbourOf(position: Range): HTMLElement | undefined {
  const { startContainer } = position;
  let around = startContainer instanceof Element ? startContainer : startContainer.parentElement;
  for (; around && !around.matches('body'); around = around.parentElement) {
    const controls = controlsIn(around);
    const next = controls.find((control) => position.comparePoint(control, 0) > 0) ?? controls.at(-1);
    if (next) return next;
  }
  return undefined;
}

/** Everything inside that Tab reaches. */
export function controlsIn(element: Element): HTMLElement[] {
  return [...element.querySelectorAll<HTMLElement>('*')].filter(
    (control) => control.tabIndex >= 0 && !control.matches(':disabled') && isVisible(control),
  );
}

/** Pages beneath the one on screen stay in the document. Older versions of WebKit have no `checkVisibility`. */
export function isVisible(element: Element): boolean {
  return element.checkVisibility?.({ visibilityProperty: true }) ?? element.getClientRects().length > 0;
}
