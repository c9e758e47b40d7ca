/**
 * Translates touches on the picture into actions of the computer's pointer. In direct mode, the pointer is at the
 * finger. In trackpad mode, the finger moves it from its last position, as on a laptop.
 */
import { elapsedSince } from '@/utils/clock';
import { frames, type NormPoint, type RemoteControlFrame } from './remoteFrames';
import { clampNorm, distance, type Point } from './remoteViewport';
import type { InputMode } from './touchRoute';

const TAP_SLOP_PX = 8;
export const LONG_PRESS_MS = 550;
const DOUBLE_TAP_MS = 300;
/** How many widths of the picture the pointer moves when a finger moves across the whole surface. */
const TRACKPAD_GAIN = 1.6;
export const SCROLL_STEP_PX = 24;
const MOVE_INTERVAL_MS = 33;
const DOUBLE_TAP_DISTANCE = 0.02;

type Press = {
  start: Point;
  last: Point;
  startAt: number;
  /** Null when the press began outside the picture. */
  startNorm: NormPoint | null;
  dragging: boolean;
  /** The largest number of fingers during the press. */
  fingers: number;
  lastMoveAt: number;
  /** The part of a two-finger movement that is less than a whole step of scrolling, in pixels. */
  scrollRest: Point;
  /** True when the press followed a tap on the trackpad. Moving then drags with the button pressed. */
  tapHold: boolean;
  holding: boolean;
};

type GestureState = {
  mode: InputMode;
  /** The last known position of the pointer. */
  cursor: NormPoint;
  down: Press | null;
  lastTap: { at: number; norm: NormPoint } | null;
};

type PointerSample = {
  point: Point;
  /** Null outside the picture. */
  norm: NormPoint | null;
  surfaceWidth: number;
  surfaceHeight: number;
  fingers?: number;
  /** Whether a mouse was used. It has a right button, so a long press stays a normal click. */
  isMouse?: boolean;
  now: number;
};

export type GestureStep = { state: GestureState; frames: RemoteControlFrame[] };

export const initialGesture = (mode: InputMode): GestureState => ({
  mode,
  cursor: { xNorm: 0.5, yNorm: 0.5 },
  down: null,
  lastTap: null,
});

export const setMode = (state: GestureState, mode: InputMode): GestureState => ({
  ...state,
  mode,
  down: null,
  lastTap: null,
});

export function pointerDown(
  state: GestureState,
  { point, norm, now, fingers = 1 }: PointerSample,
): GestureStep {
  const isTrackpad = state.mode === 'trackpad';
  if (!isTrackpad && !norm) return { state: { ...state, down: null }, frames: [] };
  const { lastTap } = state;
  const down: Press = {
    start: point,
    last: point,
    startAt: now,
    startNorm: norm,
    dragging: false,
    fingers,
    lastMoveAt: Number.NEGATIVE_INFINITY,
    scrollRest: { x: 0, y: 0 },
    tapHold: isTrackpad && fingers === 1 && !!lastTap && elapsedSince(lastTap.at, now) <= DOUBLE_TAP_MS,
    holding: false,
  };
  return { state: { ...state, cursor: isTrackpad || !norm ? state.cursor : norm, down }, frames: [] };
}

export function pointerMove(state: GestureState, sample: PointerSample): GestureStep {
  if (!state.down) return { state, frames: [] };
  const { point, fingers = 1 } = sample;
  const { last } = state.down;
  const press = { ...state.down, last: point, fingers: Math.max(state.down.fingers, fingers) };
  const moved = distance(press.start, point) > TAP_SLOP_PX;
  if (state.mode === 'direct') return dragDirectly(state, press, moved, sample);
  if (press.fingers >= 2 && !press.holding) return scroll(state, press, moved, last);
  return moveByTrackpad(state, press, moved, last, sample);
}

function dragDirectly(state: GestureState, press: Press, moved: boolean, { norm, now }: PointerSample) {
  if (!norm) return { state: { ...state, down: press }, frames: [] };
  const sent: RemoteControlFrame[] = [];
  // With several fingers, a zoom may be about to begin, which must not press anything on the computer.
  if (!press.dragging && moved && press.startNorm && press.fingers === 1) {
    sent.push(frames.down(press.startNorm));
    press.dragging = true;
  }
  if (press.dragging) sent.push(...throttledMove(press, norm, now));
  return { state: { ...state, cursor: norm, down: press }, frames: sent };
}

function scroll(state: GestureState, press: Press, moved: boolean, last: Point): GestureStep {
  const way = {
    x: press.scrollRest.x + last.x - press.last.x,
    y: press.scrollRest.y + last.y - press.last.y,
  };
  const steps = { x: Math.trunc(way.x / SCROLL_STEP_PX), y: Math.trunc(way.y / SCROLL_STEP_PX) };
  const down = {
    ...press,
    dragging: press.dragging || moved,
    scrollRest: { x: way.x - steps.x * SCROLL_STEP_PX, y: way.y - steps.y * SCROLL_STEP_PX },
  };
  return {
    state: { ...state, down },
    frames: steps.x || steps.y ? [frames.scroll(state.cursor, steps.x, steps.y)] : [],
  };
}

function moveByTrackpad(
  state: GestureState,
  press: Press,
  moved: boolean,
  last: Point,
  { surfaceWidth, surfaceHeight, now }: PointerSample,
): GestureStep {
  const sent: RemoteControlFrame[] = [];
  if (press.tapHold && !press.holding && moved) {
    sent.push(frames.down(state.cursor));
    press.holding = true;
    press.lastMoveAt = Number.NEGATIVE_INFINITY;
  }
  press.dragging ||= moved;
  const cursor = clampNorm({
    xNorm: state.cursor.xNorm + ((press.last.x - last.x) / Math.max(1, surfaceWidth)) * TRACKPAD_GAIN,
    yNorm: state.cursor.yNorm + ((press.last.y - last.y) / Math.max(1, surfaceHeight)) * TRACKPAD_GAIN,
  });
  sent.push(...throttledMove(press, cursor, now));
  return { state: { ...state, cursor, down: press }, frames: sent };
}

function throttledMove(press: Press, to: NormPoint, now: number): RemoteControlFrame[] {
  if (elapsedSince(press.lastMoveAt, now) < MOVE_INTERVAL_MS) return [];
  press.lastMoveAt = now;
  return [frames.move(to)];
}

export function pointerUp(state: GestureState, { norm, now, isMouse }: PointerSample): GestureStep {
  const press = state.down;
  if (!press) return { state, frames: [] };
  const up = { ...state, down: null };
  const rightClick = (at: NormPoint) => ({
    state: { ...up, lastTap: null },
    frames: [frames.rightClick(at)],
  });
  const isRightClick = press.fingers >= 2 || (!isMouse && elapsedSince(press.startAt, now) >= LONG_PRESS_MS);

  if (state.mode === 'trackpad') {
    const { cursor } = state;
    if (press.holding) {
      return { state: { ...up, lastTap: null }, frames: [frames.move(cursor), frames.up(cursor)] };
    }
    if (press.dragging) return { state: up, frames: [] };
    return isRightClick ? rightClick(cursor) : tap(up, cursor, now);
  }

  if (press.dragging) {
    const cursor = norm ?? state.cursor;
    return { state: { ...up, cursor }, frames: [frames.move(cursor), frames.up(cursor)] };
  }
  if (!press.startNorm) return { state: up, frames: [] };
  return isRightClick ? rightClick(press.startNorm) : tap(up, press.startNorm, now);
}

/** The first tap of a double tap is sent as a click at once, so that single taps have no delay. */
function tap(state: GestureState, at: NormPoint, now: number): GestureStep {
  const { lastTap } = state;
  const isSecond =
    lastTap !== null &&
    elapsedSince(lastTap.at, now) <= DOUBLE_TAP_MS &&
    Math.abs(at.xNorm - lastTap.norm.xNorm) < DOUBLE_TAP_DISTANCE &&
    Math.abs(at.yNorm - lastTap.norm.yNorm) < DOUBLE_TAP_DISTANCE;
  return isSecond
    ? { state: { ...state, lastTap: null }, frames: [frames.doubleClick(at)] }
    : { state: { ...state, lastTap: { at: now, norm: at } }, frames: [frames.click(at)] };
}

/** Releases a pressed button. */
export function pointerCancel(state: GestureState): GestureStep {
  const isPressed = state.mode === 'trackpad' ? state.down?.holding : state.down?.dragging;
  return {
    state: { ...state, down: null, lastTap: null },
    frames: isPressed ? [frames.up(state.cursor)] : [],
  };
}

/** Every turn of a mouse's wheel scrolls by at least one step. */
export function wheel(point: NormPoint | null, dx: number, dy: number): RemoteControlFrame[] {
  const steps = (way: number) => Math.trunc(way / SCROLL_STEP_PX) || Math.sign(way);
  if (!point || !(dx || dy)) return [];
  return [frames.scroll(point, steps(dx), steps(dy))];
}
