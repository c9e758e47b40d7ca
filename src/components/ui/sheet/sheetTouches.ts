/** Lets a finger drag a sheet away in a browser. */
import {
  backdropOpacity,
  SHEET_DISMISS,
  type SheetAxis,
  sheetDragAxis,
  sheetDragOffset,
  sheetReleaseDecision,
} from './sheetRules';

const LEAVING = { ms: 180, easing: 'ease' };
const SETTLING = { ms: 300, easing: 'cubic-bezier(0.2, 0.9, 0.3, 1.04)' };
/** If the owner keeps the sheet open, it moves back after this delay. */
const BACK_AFTER_MS = 250;
/** The speed of a drag is measured over this last part of it. */
const SPEED_OVER_MS = 80;

type Drag = {
  x: number;
  y: number;
  /** Scroll offsets of the content under the finger, which the touch may be meant for. */
  scrollLeft: number;
  scrollTop: number;
  axis: SheetAxis | null;
  /** The latest positions along the axis, for measuring the speed. */
  trail: { at: number; distance: number }[];
};

export function followSheetTouches({
  surface,
  backdrop,
  dismissRight,
  onClose,
}: {
  surface: HTMLElement;
  backdrop: HTMLElement;
  dismissRight: boolean;
  onClose: () => void;
}): () => void {
  let drag: Drag | null = null;
  let leaving: ReturnType<typeof setTimeout> | undefined;

  const place = (axis: SheetAxis, distance: number, { ms, easing } = { ms: 0, easing: 'linear' }) => {
    const offset = axis === 'down' ? { x: 0, y: distance } : { x: distance, y: 0 };
    const size = { width: surface.offsetWidth, height: surface.offsetHeight };
    for (const { style } of [surface, backdrop]) style.transition = `all ${ms}ms ${easing}`;
    surface.style.transform = `translate(${offset.x}px, ${offset.y}px)`;
    backdrop.style.opacity = String(backdropOpacity(offset, size));
  };

  const leave = (axis: SheetAxis) => {
    place(axis, axis === 'down' ? surface.offsetHeight : surface.offsetWidth, LEAVING);
    leaving = setTimeout(() => {
      onClose();
      leaving = setTimeout(() => {
        leaving = undefined;
        place(axis, 0, SETTLING);
      }, BACK_AFTER_MS);
    }, LEAVING.ms);
  };

  const begin = ({ touches, target }: TouchEvent) => {
    const [finger, second] = touches;
    if (leaving !== undefined || !finger || second) return end();
    const { scrollLeft, scrollTop } = scrollWithin(surface, target);
    drag = { x: finger.clientX, y: finger.clientY, scrollLeft, scrollTop, axis: null, trail: [] };
  };

  const move = (event: TouchEvent) => {
    const finger = event.touches[0];
    if (!drag || !finger) return;
    const [dx, dy] = [finger.clientX - drag.x, finger.clientY - drag.y];
    drag.axis ??= sheetDragAxis({
      dx,
      dy,
      scrollTop: drag.scrollTop,
      allowRight: dismissRight && drag.scrollLeft <= 0,
    });
    if (!drag.axis) {
      const isPending = Math.max(Math.abs(dx), Math.abs(dy)) < SHEET_DISMISS.activate;
      if (!isPending) drag = null;
      // Once the browser has begun to scroll, the touch can't be taken back from it.
      else if (dy > Math.abs(dx) && drag.scrollTop <= 0) event.preventDefault();
      return;
    }
    event.preventDefault();
    const distance = drag.axis === 'down' ? dy : dx;
    drag.trail = [
      ...drag.trail.filter(({ at }) => event.timeStamp - at <= SPEED_OVER_MS),
      { at: event.timeStamp, distance },
    ];
    place(drag.axis, sheetDragOffset(distance));
  };

  const end = () => {
    const { axis, trail } = drag ?? { axis: null, trail: [] };
    drag = null;
    const [first, last] = [trail[0], trail.at(-1)];
    if (!axis || !first || !last) return;
    const decision = sheetReleaseDecision({
      axis,
      distance: last.distance,
      velocity: ((last.distance - first.distance) / Math.max(1, last.at - first.at)) * 1000,
      size: axis === 'down' ? surface.offsetHeight : surface.offsetWidth,
    });
    if (decision === 'close') leave(axis);
    else place(axis, 0, SETTLING);
  };

  const stop = new AbortController();
  const listen = { signal: stop.signal, passive: false };
  surface.addEventListener('touchstart', begin, { ...listen, passive: true });
  surface.addEventListener('touchmove', move, listen);
  surface.addEventListener('touchend', end, listen);
  surface.addEventListener('touchcancel', end, listen);
  return () => {
    stop.abort();
    clearTimeout(leaving);
  };
}

/** Adds up the scroll offsets of all elements between the touched one and the sheet. */
function scrollWithin(surface: HTMLElement, target: EventTarget | null) {
  const sum = { scrollLeft: 0, scrollTop: 0 };
  let element = target instanceof Element ? target : null;
  while (element && element !== surface) {
    sum.scrollLeft += element.scrollLeft;
    sum.scrollTop += element.scrollTop;
    element = element.parentElement;
  }
  return sum;
}
