/** Zooms, moves and pages the pictures on a stage in a browser, with touches, a mouse, its wheel or a trackpad. */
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
  /** The directions in which the reader can page. Null for a stage with a single page. */
  pages: () => { canPrev: boolean; canNext: boolean } | null;
  onStep: (delta: GalleryStep) => void;
  onTapAtFit: () => void;
  onLongPress: () => void;
  onZoomChange: (zoomed: boolean) => void;
  /** Called after a drag on a picture that isn't zoomed, when there are no pages to turn. */
  onDrag: (way: { dx: number; dy: number }) => void;
};

const MOVEMENT = 'transform 260ms cubic-bezier(0.2, 0.8, 0.2, 1)';
/** A touch that moves less is a tap or a long press, and no drag. */
const DRAG_FROM = 8;
const LONG_PRESS_MS = 500;
/** Two taps within this time and distance are a double tap. */
const DOUBLE_TAP = { ms: 280, distance: 32 };
/** The speed of a drag is measured over this time before its end. */
const SPEED_OVER_MS = 80;
const ZOOM_PER_WHEEL_PX = 0.002;
/** A trackpad reports a pinch as small wheel events with the control key pressed. */
const ZOOM_PER_PINCH_PX = 0.01;
/** How far to swipe on a trackpad to turn the page, and the pause after which a new swipe begins. */
const WHEEL_SWIPE = { distance: 60, restMs: 150 };
const WHEEL_LINE_PX = 16;

type TrailPoint = Point & { at: number };

/** The state of picture and track when the fingers touched them. */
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
  /** The picture that was moved last. It may no longer be the current one. */
  let movedPicture: HTMLElement | null = null;
  /** The track's position at which the current page is centred. */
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
  /** Moves the track by a distance from its resting position. */
  const shiftTrack = (by: number, moves = false) => place(track, `translateX(${by - pageLeft}px)`, moves);
  const trackShift = () => pageLeft + drawnTransform(track).e;

  /** Starts a drag or pinch at the picture's current position, even during an animation. */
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
    // A tap beside the picture can't be part of a double tap.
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

  /** A trackpad continues to scroll after the fingers have left it, which is still the same swipe. */
  const swipe = (dx: number, at: number) => {
    if (at - wheelSwipe.at > WHEEL_SWIPE.restMs) wheelSwipe = { distance: 0, turned: false, at };
    wheelSwipe.at = at;
    wheelSwipe.distance += dx;
    if (wheelSwipe.turned || Math.abs(wheelSwipe.distance) < WHEEL_SWIPE.distance) return;
    wheelSwipe.turned = true;
    const pages = handlers.pages();
    if (dx > 0 ? pages?.canNext : pages?.canPrev) handlers.onStep(dx > 0 ? 1 : -1);
  };

  /** WebKit reports a trackpad's pinch in its own events, with the scale since the start of the pinch. */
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
    /**
     * Moves a page to the centre. A zoomed picture shrinks while it moves out. `stride` is the distance between pages.
     */
    showPage(left: number, stride: number) {
      const isFirst = movedPicture === null;
      if (movedPicture !== picture()) place(movedPicture, '', true);
      const shownAt = pageLeft - trackShift();
      pageLeft = left;
      // Only the neighbours are rendered, so after many quick steps, the last one is animated.
      shiftTrack(Math.max(-stride, Math.min(stride, left - shownAt)));
      // Forces a layout: the browser would otherwise combine both positions into one.
      track.getBoundingClientRect();
      shiftTrack(0, !isFirst);
      show(AT_FIT);
    },
    /** Called when the size of the stage has changed, and with it the positions of the pages. */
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

/** The current transform on screen, even during an animation. */
function drawnTransform(element: HTMLElement): DOMMatrix {
  return new DOMMatrix(getComputedStyle(element).transform);
}

function middleOf(points: readonly Point[]): Point {
  const sum = points.reduce((total, { x, y }) => ({ x: total.x + x, y: total.y + y }), { x: 0, y: 0 });
  return { x: sum.x / points.length, y: sum.y / points.length };
}

/** The last moments of a drag. They are empty when the finger has rested before it was lifted. */
function recent(trail: readonly TrailPoint[], { timeStamp }: Event): TrailPoint[] {
  return trail.filter(({ at }) => timeStamp - at <= SPEED_OVER_MS);
}

function speedOf(trail: readonly TrailPoint[]): Point {
  const [first, last] = [trail[0], trail.at(-1)];
  if (!first || !last || first === last) return { x: 0, y: 0 };
  const seconds = Math.max(1, last.at - first.at) / 1000;
  return { x: (last.x - first.x) / seconds, y: (last.y - first.y) / seconds };
}

/**
 * Browsers don't report this. They compute the older `wheelDelta` from the exact distance on a trackpad, and from the
 * notches of a wheel.
 */
function isTrackpad(event: WheelEvent): boolean {
  if (event.deltaMode !== WheelEvent.DOM_DELTA_PIXEL) return false;
  return !('wheelDeltaY' in event) || event.wheelDeltaY === -3 * event.deltaY;
}
