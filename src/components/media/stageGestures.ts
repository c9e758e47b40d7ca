/** Lets fingers, a mouse, its wheel and a trackpad zoom, move and page the pictures on a stage in a browser. */
import { prefersReducedMotion } from '@/platform/prefersReducedMotion';
import type { GalleryStep } from './galleryModel';
import {
  AT_FIT,
  boundedView,
  draggedPage,
  isInPicture,
  type Point,
  pinchedScale,
  releasedView,
  type Size,
  type StageView,
  tappedView,
  turnedPage,
  zoomedAt,
} from './stageMotion';

export type StageGestureHandlers = {
  /** Where the reader can go from here; null where the stage has one page only. */
  pages: () => { canPrev: boolean; canNext: boolean } | null;
  onStep: (delta: GalleryStep) => void;
  onTapAtFit: () => void;
  onLongPress: () => void;
  onZoomChange: (zoomed: boolean) => void;
  /** Called after a drag over a picture that is not zoomed, where there are no pages to turn. */
  onDrag: (way: { dx: number; dy: number }) => void;
};

const MOVEMENT = 'transform 260ms cubic-bezier(0.2, 0.8, 0.2, 1)';
/** A touch that moves less is a tap or a long press, not a drag. */
const DRAG_FROM = 8;
const LONG_PRESS_MS = 500;
/** Two taps no further apart than this, in time and place, are a double tap. */
const DOUBLE_TAP = { ms: 280, distance: 32 };
/** The speed of a drag is measured over its last moments. */
const SPEED_OVER_MS = 80;
const ZOOM_PER_WHEEL_PX = 0.002;
/** A trackpad tells of a pinch as turns of the wheel with the control key held, in small steps. */
const ZOOM_PER_PINCH_PX = 0.01;
/** How far a trackpad is swiped to turn the page, and the pause in its events after which another swipe begins. */
const WHEEL_SWIPE = { distance: 60, restMs: 150 };
const WHEEL_LINE_PX = 16;

type TrailPoint = Point & { at: number };

/** What the fingers have taken hold of, and how it lay then. */
type Grip = { middle: Point; spread: number; view: StageView; shift: number; moved: boolean };

export function followStageGestures(
  {
    surface,
    track,
    picture,
  }: { surface: HTMLElement; track: HTMLElement; picture: () => HTMLElement | null },
  handlers: StageGestureHandlers,
) {
  let view = AT_FIT;
  /** The one that was moved last; it may have gone out of the middle since. */
  let movedPicture: HTMLElement | null = null;
  /** Where the track rests while the current page is in the middle. */
  let pageLeft = 0;
  const fingers = new Map<number, Point>();
  let grip: Grip | null = null;
  let trail: TrailPoint[] = [];
  let longPress: ReturnType<typeof setTimeout> | undefined;
  let lastTap: (Point & { timer: ReturnType<typeof setTimeout> }) | null = null;
  let wheelSwipe = { distance: 0, turned: false, at: 0 };

  const stageSize = (): Size => ({ width: surface.clientWidth, height: surface.clientHeight });
  const fitted = (): Size => {
    const element = picture();
    return { width: element?.offsetWidth || 1, height: element?.offsetHeight || 1 };
  };
  const pointOf = ({ clientX, clientY }: MouseEvent): Point => {
    const { left, top, width, height } = surface.getBoundingClientRect();
    return { x: clientX - left - width / 2, y: clientY - top - height / 2 };
  };

  const show = (next: StageView, moves = false) => {
    const wasZoomed = view.scale > 1;
    view = next;
    movedPicture = picture();
    place(movedPicture, `translate(${next.x}px, ${next.y}px) scale(${next.scale})`, moves);
    const zoomed = next.scale > 1;
    surface.style.cursor = zoomed ? 'grab' : '';
    if (zoomed !== wasZoomed) handlers.onZoomChange(zoomed);
  };
  /** How far the track is from its rest. */
  const shiftTrack = (by: number, moves = false) => place(track, `translateX(${by - pageLeft}px)`, moves);
  const trackShift = () => pageLeft + drawnTransform(track).e;

  /** Takes hold of the picture where it is, in the middle of a movement too. */
  const takeGrip = (moved: boolean) => {
    clearTimeout(longPress);
    const points = [...fingers.values()];
    const [first, second] = points;
    trail = [];
    if (!first) {
      grip = null;
      return;
    }
    const element = picture();
    if (element) {
      const { a, e, f } = drawnTransform(element);
      show({ scale: a, x: e, y: f });
    }
    const shift = trackShift();
    shiftTrack(shift);
    grip = {
      middle: middleOf(points),
      spread: second ? Math.hypot(second.x - first.x, second.y - first.y) : 0,
      view,
      shift,
      moved,
    };
  };

  const press = (event: PointerEvent) => {
    if (event.pointerType === 'mouse' && event.button !== 0) return;
    surface.setPointerCapture(event.pointerId);
    fingers.set(event.pointerId, pointOf(event));
    takeGrip(fingers.size > 1);
    if (event.pointerType === 'mouse' || fingers.size > 1) return;
    longPress = setTimeout(() => {
      if (grip) grip.moved = true;
      handlers.onLongPress();
    }, LONG_PRESS_MS);
  };

  const drag = (event: PointerEvent) => {
    if (!grip || !fingers.has(event.pointerId)) return;
    fingers.set(event.pointerId, pointOf(event));
    const points = [...fingers.values()];
    const middle = middleOf(points);
    const [dx, dy] = [middle.x - grip.middle.x, middle.y - grip.middle.y];
    if (!grip.moved && Math.hypot(dx, dy) < DRAG_FROM) return;
    grip.moved = true;
    clearTimeout(longPress);
    trail = [...recent(trail, event), { ...middle, at: event.timeStamp }];
    const [first, second] = points;
    if (first && second && grip.spread) {
      const spread = Math.hypot(second.x - first.x, second.y - first.y);
      const pinched = zoomedAt(
        grip.view,
        grip.middle,
        pinchedScale((grip.view.scale * spread) / grip.spread),
      );
      show({ ...pinched, x: pinched.x + dx, y: pinched.y + dy });
    } else if (view.scale !== 1) {
      show({ ...grip.view, x: grip.view.x + dx, y: grip.view.y + dy });
      surface.style.cursor = 'grabbing';
    } else {
      const pages = handlers.pages();
      if (pages) shiftTrack(draggedPage(grip.shift + dx, pages));
    }
  };

  const release = (event: PointerEvent) => {
    if (!fingers.delete(event.pointerId) || !grip) return;
    const { moved, middle: from, shift } = grip;
    if (fingers.size > 0) return takeGrip(moved);
    clearTimeout(longPress);
    grip = null;
    const point = pointOf(event);
    const isDrag = moved && event.type === 'pointerup';
    const speed = speedOf(recent(trail, event));
    const way = { dx: point.x - from.x, dy: point.y - from.y };
    const pages = isDrag && view.scale === 1 ? handlers.pages() : null;
    const step = pages && turnedPage({ dx: shift + way.dx, speed: speed.x, width: stageSize().width }, pages);
    if (step) return handlers.onStep(step);
    shiftTrack(0, true);
    if (view.scale !== 1) show(releasedView(view, speed, fitted(), stageSize()), true);
    else if (isDrag && !pages) handlers.onDrag(way);
    if (!moved && event.type === 'pointerup') tap(point);
  };

  const tap = (point: Point) => {
    const earlier = lastTap;
    clearTimeout(earlier?.timer);
    lastTap = null;
    const isDouble = earlier && Math.hypot(point.x - earlier.x, point.y - earlier.y) <= DOUBLE_TAP.distance;
    if (isDouble) return show(tappedView(view, point, fitted(), stageSize()), true);
    // Beside the picture nobody taps twice.
    if (view.scale === 1 && !isInPicture(point, fitted())) return handlers.onTapAtFit();
    const timer = setTimeout(() => {
      lastTap = null;
      if (view.scale === 1) handlers.onTapAtFit();
    }, DOUBLE_TAP.ms);
    lastTap = { ...point, timer };
  };

  const wheel = (event: WheelEvent) => {
    event.preventDefault();
    const unit = event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? 1 : WHEEL_LINE_PX;
    const [dx, dy] = [event.deltaX * unit, event.deltaY * unit];
    const isSideways = Math.abs(dx) > Math.abs(dy);
    const isPinch = event.ctrlKey;
    const movesPicture = view.scale > 1 && (isSideways || isTrackpad(event));
    if (!isPinch && movesPicture) {
      show(boundedView({ ...view, x: view.x - dx, y: view.y - dy }, fitted(), stageSize()));
    } else if (!isPinch && isSideways) {
      swipe(dx, event.timeStamp);
    } else {
      const factor = Math.exp(-dy * (isPinch ? ZOOM_PER_PINCH_PX : ZOOM_PER_WHEEL_PX));
      zoomBy(factor, pointOf(event), !isPinch && !isTrackpad(event));
    }
  };

  const zoomBy = (factor: number, point: Point, moves: boolean) =>
    show(boundedView(zoomedAt(view, point, view.scale * factor), fitted(), stageSize()), moves);

  /** A trackpad glides on after the fingers have left it: that is still the same swipe. */
  const swipe = (dx: number, at: number) => {
    if (at - wheelSwipe.at > WHEEL_SWIPE.restMs) wheelSwipe = { distance: 0, turned: false, at };
    wheelSwipe.at = at;
    wheelSwipe.distance += dx;
    if (wheelSwipe.turned || Math.abs(wheelSwipe.distance) < WHEEL_SWIPE.distance) return;
    wheelSwipe.turned = true;
    const pages = handlers.pages();
    if (dx > 0 ? pages?.canNext : pages?.canPrev) handlers.onStep(dx > 0 ? 1 : -1);
  };

  /** WebKit tells of a trackpad's pinch in events of its own, with the scale since their beginning. */
  let pinchedFrom = 1;
  const pinch = (event: Event) => {
    event.preventDefault();
    if (fingers.size > 0 || !('scale' in event) || typeof event.scale !== 'number') return;
    if (event.type === 'gesturestart') pinchedFrom = view.scale;
    const point = event instanceof MouseEvent ? pointOf(event) : { x: 0, y: 0 };
    zoomBy((pinchedFrom * event.scale) / view.scale, point, false);
  };

  const stop = new AbortController();
  const listen = { signal: stop.signal, passive: false };
  surface.addEventListener('pointerdown', press, listen);
  surface.addEventListener('pointermove', drag, listen);
  surface.addEventListener('pointerup', release, listen);
  surface.addEventListener('pointercancel', release, listen);
  surface.addEventListener('wheel', wheel, listen);
  for (const name of ['gesturestart', 'gesturechange', 'gestureend']) {
    surface.addEventListener(name, pinch, listen);
  }

  return {
    /** Brings a page into the middle; a picture that was zoomed shrinks on its way out. `stride` is that from page to page. */
    showPage(left: number, stride: number) {
      const isFirst = movedPicture === null;
      if (movedPicture !== picture()) place(movedPicture, '', true);
      const shownAt = pageLeft - trackShift();
      pageLeft = left;
      // Only the neighbours are drawn: whoever pages quickly sees the last of many steps.
      shiftTrack(Math.max(-stride, Math.min(stride, left - shownAt)));
      // The browser would otherwise join both places into one.
      track.getBoundingClientRect();
      shiftTrack(0, !isFirst);
      show(AT_FIT);
    },
    /** The stage has another size, and the pages other places. */
    resize(left: number) {
      pageLeft = left;
      shiftTrack(0);
      show(boundedView(view, fitted(), stageSize()));
    },
    stop() {
      stop.abort();
      clearTimeout(longPress);
      clearTimeout(lastTap?.timer);
    },
  };
}

function place(element: HTMLElement | null, transform: string, moves: boolean): void {
  if (!element) return;
  const isStill = !moves || prefersReducedMotion();
  element.style.transition = isStill ? 'none' : MOVEMENT;
  element.style.transform = transform;
}

/** As it is on screen, in the middle of a movement too. */
function drawnTransform(element: HTMLElement): DOMMatrix {
  return new DOMMatrix(getComputedStyle(element).transform);
}

function middleOf(points: readonly Point[]): Point {
  const sum = points.reduce((total, { x, y }) => ({ x: total.x + x, y: total.y + y }), { x: 0, y: 0 });
  return { x: sum.x / points.length, y: sum.y / points.length };
}

/** Whoever holds still before letting go has no speed left. */
function recent(trail: readonly TrailPoint[], { timeStamp }: Event): TrailPoint[] {
  return trail.filter(({ at }) => timeStamp - at <= SPEED_OVER_MS);
}

function speedOf(trail: readonly TrailPoint[]): Point {
  const [first, last] = [trail[0], trail.at(-1)];
  if (!first || !last || first === last) return { x: 0, y: 0 };
  const seconds = Math.max(1, last.at - first.at) / 1000;
  return { x: (last.x - first.x) / seconds, y: (last.y - first.y) / seconds };
}

/** Browsers don't say so. They derive the older `wheelDelta` of a trackpad from its exact way, and that of a wheel from its notches. */
function isTrackpad(event: WheelEvent): boolean {
  if (event.deltaMode !== WheelEvent.DOM_DELTA_PIXEL) return false;
  return !('wheelDeltaY' in event) || event.wheelDeltaY === -3 * event.deltaY;
}
