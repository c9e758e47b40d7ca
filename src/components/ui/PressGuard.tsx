/**
 * Around the buttons of a request that comes by itself and gives rights, money or access. It may appear or move under a
 * pointer that is clicking something else, so it takes a press once it has been in its place for half a second.
 */
import { useLayoutEffect, useRef } from 'react';
import { Platform, View, type ViewProps } from 'react-native';
import { viewElement } from '@/platform/viewElement';
import { afterFrame } from '@/utils/afterFrame';
import { visibleInterval } from '@/utils/visibleInterval';

const SETTLED_AFTER_MS = 500;
/** After this long a press counts in any case, even if the page never stops moving. */
const REFUSES_FOR_MS = 2000;
const LOOK_EVERY_MS = 100;
/** What moves less is in the same place. In points. */
const SAME_PLACE = 12;

type PressGuardProps = ViewProps & {
  /** Tells requests apart whose buttons stand in the same place. Null if a press can do no harm, as once it is answered. */
  request: unknown;
};

export function PressGuard({ request, ...rest }: PressGuardProps) {
  const area = useRef<View>(null);
  const takesPress = useRef((): boolean => true);

  useLayoutEffect(() => {
    if (!area.current || request === null) return;
    const watch = watchRest(area.current);
    takesPress.current = watch.takesPress;
    const element = viewElement(area.current);
    const stopHolding = element ? holdPresses(element, watch.takesPress) : () => {};
    return () => {
      watch.stop();
      stopHolding();
      takesPress.current = () => true;
    };
  }, [request]);

  return (
    <View
      {...rest}
      ref={area}
      {...(Platform.OS !== 'web' && { onStartShouldSetResponderCapture: () => !takesPress.current() })}
    />
  );
}

function watchRest(area: View) {
  let place = area.getBoundingClientRect();
  // Both count from when it is drawn, which a busy device does late, and a hidden page on the user's return.
  let disturbedAt = Number.POSITIVE_INFINITY;
  let restlessSince = Number.POSITIVE_INFINITY;
  const isSettled = (at: number) => at - disturbedAt >= SETTLED_AFTER_MS;
  const disturb = () => {
    const now = performance.now();
    restlessSince = isSettled(now) ? now : Math.min(restlessSince, now);
    disturbedAt = now;
  };
  const look = () => {
    const now = area.getBoundingClientRect();
    if (Math.abs(now.left - place.left) <= SAME_PLACE && Math.abs(now.top - place.top) <= SAME_PLACE) return;
    place = now;
    disturb();
  };
  afterFrame(disturb);
  return {
    stop: visibleInterval(() => afterFrame(look), LOOK_EVERY_MS),
    takesPress: (at = performance.now()) => {
      // It may have moved since the last look.
      look();
      if (isSettled(at) || at - restlessSince >= REFUSES_FOR_MS) return true;
      // Whoever clicks in a rhythm has not noticed the request yet.
      disturb();
      return false;
    },
  };
}

/** Returns the function that ends it. */
function holdPresses(area: HTMLElement, takesPress: (at: number) => boolean): () => void {
  let drawnAt = Number.POSITIVE_INFINITY;
  afterFrame(() => {
    drawnAt = performance.now();
  });
  // A finger may have been down before the request came.
  let isMeant = false;
  const hold = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  // A click counts as it was when the pointer went down.
  const judge = ({ timeStamp }: Event) => {
    isMeant = takesPress(timeStamp);
  };
  // Keys and screen readers click without a pointer. Their detail is 0.
  const holdPointer = (event: MouseEvent) => !isMeant && event.detail > 0 && hold(event);
  // The focus may be on a button that has been about another request.
  const holdKey = (event: KeyboardEvent) =>
    (event.key === 'Enter' || event.key === ' ') &&
    event.timeStamp - drawnAt < SETTLED_AFTER_MS &&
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
