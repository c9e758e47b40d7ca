/**
 * Around the buttons of a request that comes by itself, as an agent's does. It may appear, change or move under a pointer
 * that is clicking something else, so a button takes a press once it has been in its place for half a second.
 */
import { useLayoutEffect, useRef } from 'react';
import { Platform, View, type ViewProps } from 'react-native';
import { viewElement } from '@/platform/viewElement';
import { afterFrame, lookRegularly } from './regularLooks';

/** Also since a press that came too early: whoever clicks in a rhythm has not noticed the request yet. */
const SETTLED_AFTER_MS = 500;
/** What moves less is in the same place. In points. */
const SAME_PLACE = 12;

const BUTTONS = 'button,a,[tabindex]';
const EDGES = ['left', 'top', 'right', 'bottom'] as const;

export type PressGuardProps = ViewProps & {
  /** What the buttons are about, if that can change while they stay. Null while there is nothing to answer. */
  of?: unknown;
};

export function PressGuard({ of: subject, ...rest }: PressGuardProps) {
  const area = useRef<View>(null);
  const mayPress = useRef((): boolean => true);

  // The buttons of another request are new to the user.
  useLayoutEffect(() => {
    const view = area.current;
    if (!view || subject === null) return;
    const places = watchPlaces(view);
    const element = viewElement(view);
    const stopListening = element ? holdPresses(element, places.mayPress) : () => {};
    mayPress.current = () => places.mayPress(view);
    return () => {
      places.stop();
      stopListening();
      mayPress.current = () => true;
    };
  }, [subject]);

  return (
    <View
      {...rest}
      ref={area}
      {...(Platform.OS !== 'web' && { onStartShouldSetResponderCapture: () => !mayPress.current() })}
    />
  );
}

type Measured = Pick<View, 'getBoundingClientRect'>;
type Place = { box: DOMRect; since: number };
type Point = Pick<MouseEvent, 'clientX' | 'clientY'>;

/** Follows each button in browsers, and on phones the view around them. */
function watchPlaces(view: View) {
  const element = viewElement(view);
  const places = new Map<Measured, Place & { before?: Place }>();
  let lastEarlyAt = Number.NEGATIVE_INFINITY;

  const look = () => {
    for (const button of element?.querySelectorAll(BUTTONS) ?? [view]) {
      const box = button.getBoundingClientRect();
      const last = places.get(button);
      if (element && isCovered(element, box)) places.delete(button);
      else if (!last || EDGES.some((edge) => Math.abs(box[edge] - last.box[edge]) > SAME_PLACE)) {
        const before = last && { box: last.box, since: last.since };
        places.set(button, { box, since: performance.now(), before });
      }
    }
  };
  /** Since when the button has been at this point, as the user has seen it. */
  const thereSince = (button: Measured, point?: Point) => {
    const place = places.get(button);
    // A finger also presses what is a little beside it.
    if (!place || (point && !isWithin(place.box, point, SAME_PLACE))) return performance.now();
    const { since, before } = place;
    return point && before && isWithin(before.box, point) ? before.since : since;
  };
  afterFrame(look);
  return {
    stop: lookRegularly((isStill) => {
      if (!isStill) look();
    }),
    mayPress: (button: Measured, point?: Point) => {
      // In browsers, a list may be about to take back what has just moved the button.
      if (!element) look();
      const now = performance.now();
      const isSettled = now - Math.max(thereSince(button, point), lastEarlyAt) >= SETTLED_AFTER_MS;
      if (!isSettled) lastEarlyAt = now;
      return isSettled;
    },
  };
}

const isWithin = ({ left, top, right, bottom }: DOMRect, { clientX: x, clientY: y }: Point, beside = 0) =>
  x >= left - beside && x <= right + beside && y >= top - beside && y <= bottom + beside;

/** Whether something lies over the buttons, such as a toast, which may go just before it is pressed. */
function isCovered(area: Element, { x, y, width, height }: DOMRect): boolean {
  const top = document.elementFromPoint(x + width / 2, y + height / 2);
  return top !== null && !area.contains(top) && !top.contains(area);
}

/** A click counts as it was when the pointer went down. */
function holdPresses(area: HTMLElement, mayPress: (button: Element, point: Point) => boolean): () => void {
  const cameAt = performance.now();
  let isMeant = false;
  const judge = (event: PointerEvent) => {
    const button = event.target instanceof Element ? event.target.closest(BUTTONS) : null;
    // Some screen readers move a pointer of no size, and press only what they have read out.
    const isReadOut = event.width === 0 && event.height === 0;
    isMeant = !button || !area.contains(button) || isReadOut || mayPress(button, event);
  };
  const hold = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  // Without a pointer, as by a key or a screen reader, the detail is 0.
  const holdPointer = (event: MouseEvent) => !isMeant && event.detail > 0 && hold(event);
  // The focus may be on a button that has been about another request.
  const holdKey = (event: KeyboardEvent) =>
    (event.key === 'Enter' || event.key === ' ') &&
    performance.now() - cameAt < SETTLED_AFTER_MS &&
    hold(event);

  const listening = new AbortController();
  const listen = { capture: true, signal: listening.signal };
  area.addEventListener('pointerdown', judge, listen);
  // Would move the focus to the button, for the next key to press it.
  area.addEventListener('mousedown', holdPointer, listen);
  area.addEventListener('click', holdPointer, listen);
  area.addEventListener('keydown', holdKey, listen);
  return () => listening.abort();
}
