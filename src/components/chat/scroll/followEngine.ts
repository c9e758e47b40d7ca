/**
 * The rules by which a phone's chat list keeps its newest row in view, lets the reader leave it, and keeps the reader's
 * place when an older page comes. They never touch the list: a step says which offset to write.
 */
import {
  canPin,
  emptyPinGuardState,
  observePostPin,
  type PinGuardState,
  type PinReason,
  recordPin,
  releaseExpiredBackoff,
} from './pinGuard';
import {
  PREPEND_SHIFT_MIN_PX,
  type PrependAnchor,
  resolvePrependShift,
  type TopOfRow,
} from './prependAnchors';
import { type CompleteMetrics, nativeTailDistancePx, tailOffsetY, toTailMetrics } from './scrollMetrics';
import { canScroll, nextFollowState, STICK_TO_BOTTOM_AT_PX } from './tailMetrics';

/** A scroll event this close to the last write, and this soon after it, is that write's echo. */
export const NATIVE_ECHO_TOLERANCE_PX = 8;
export const NATIVE_ECHO_WINDOW_MS = 1500;
/** Rows come in batches after a jump to the end: the list insists on the end this long after each, up to the cap. */
export const JUMP_SETTLE_MS = 1200;
export const JUMP_SETTLE_CAP_MS = 4000;

export type FollowState = {
  following: boolean;
  /** The offset of the last scroll event or of the last pin, whichever came later. */
  lastOffsetY: number;
  pendingWrite: { offsetY: number; at: number } | null;
  /** An older page was published, and the reader's place waits to be restored. */
  prependArmed: boolean;
  /** An older page was requested and is not published yet. */
  prependPending: boolean;
  prependBaselineHeight: number | null;
  prependAnchors: readonly PrependAnchor[] | null;
  /** A shift that waits until the finger has left the list. */
  prependShiftPending: number | null;
  dragging: boolean;
  /** The drag has ended, and a momentum scroll may still begin. */
  awaitingMomentum: boolean;
  momentum: boolean;
  pinGuard: PinGuardState;
  jumpSettle: { until: number; cap: number } | null;
};

export type FollowStep = { state: FollowState; scrollToOffsetY: number | null };

const NO_PREPEND = {
  prependArmed: false,
  prependPending: false,
  prependBaselineHeight: null,
  prependAnchors: null,
};

/** Without a time there is no settle window. */
export function initialFollowState(now?: number): FollowState {
  return {
    following: true,
    lastOffsetY: 0,
    pendingWrite: null,
    ...NO_PREPEND,
    prependShiftPending: null,
    dragging: false,
    awaitingMomentum: false,
    momentum: false,
    pinGuard: emptyPinGuardState(),
    jumpSettle: now === undefined ? null : settleWindow(now),
  };
}

export function startFollowing(state: FollowState, now: number): FollowState {
  return { ...state, following: true, jumpSettle: settleWindow(now) };
}

/** The settle window ends too, since a scroll event within it would start following again. */
export function stopFollowing(state: FollowState): FollowState {
  return { ...state, following: false, jumpSettle: null };
}

export function gestureActive({ dragging, awaitingMomentum, momentum }: FollowState): boolean {
  return dragging || awaitingMomentum || momentum;
}

export function beginDrag(state: FollowState): FollowState {
  return { ...endMomentum(state), dragging: true, pendingWrite: null, jumpSettle: null };
}

export function endDrag(state: FollowState): FollowState {
  return { ...state, dragging: false, awaitingMomentum: true, momentum: false };
}

export function endDragAt(state: FollowState, metrics: CompleteMetrics, now: number): FollowState {
  return endDrag(onNativeScroll(state, metrics, now));
}

export function beginMomentum(state: FollowState): FollowState {
  return { ...state, dragging: false, awaitingMomentum: false, momentum: true };
}

export function endMomentum(state: FollowState): FollowState {
  return { ...state, awaitingMomentum: false, momentum: false };
}

export function settleDragWithoutMomentum(state: FollowState): FollowState {
  return state.dragging || state.momentum ? state : { ...state, awaitingMomentum: false };
}

/** Does nothing for a list that follows its end, which has no other place to keep. */
export function beginPrepend(state: FollowState): FollowState {
  if (state.following) return state;
  return { ...state, prependPending: true, prependArmed: false, prependBaselineHeight: null };
}

export function commitPrepend(
  state: FollowState,
  metrics: CompleteMetrics,
  anchors: readonly PrependAnchor[],
): FollowState {
  if (!state.prependPending || state.following) return state;
  return {
    ...state,
    prependPending: false,
    prependArmed: true,
    prependBaselineHeight: metrics.contentHeight,
    prependAnchors: anchors.length > 0 ? anchors : state.prependAnchors,
  };
}

export function disarmPrepend(state: FollowState): FollowState {
  return state.prependPending || state.prependArmed ? { ...state, ...NO_PREPEND } : state;
}

export function onNativeScroll(state: FollowState, metrics: CompleteMetrics, now: number): FollowState {
  const { pendingWrite, jumpSettle } = state;
  const { offsetY } = metrics;
  const isIdle = !gestureActive(state);
  const isEcho =
    isIdle &&
    pendingWrite !== null &&
    now - pendingWrite.at <= NATIVE_ECHO_WINDOW_MS &&
    Math.abs(offsetY - pendingWrite.offsetY) <= NATIVE_ECHO_TOLERANCE_PX;
  const settling = isIdle && jumpSettling(state, now);
  const following =
    settling ||
    nextFollowState(state.following, {
      movedDown: offsetY >= state.lastOffsetY,
      distance: nativeTailDistancePx(metrics),
      isEcho,
      scrollable: canScroll(toTailMetrics(metrics)),
    });
  return {
    ...state,
    following,
    lastOffsetY: offsetY,
    pendingWrite: isEcho || settling ? pendingWrite : null,
    jumpSettle: jumpSettle && now <= jumpSettle.until ? jumpSettle : null,
  };
}

/** Called for every change of the content's or the viewport's height, and at the end of a gesture. */
export function onNativeContentGrowth(state: FollowState, metrics: CompleteMetrics, now: number): FollowStep {
  const { offsetY, contentHeight } = metrics;
  if (gestureActive(state) || state.prependPending) return stay({ ...state, lastOffsetY: offsetY });

  if (state.prependShiftPending !== null) {
    const target = Math.max(0, offsetY + state.prependShiftPending);
    return emitPin({ ...state, prependShiftPending: null }, metrics, target, now, 'explicit');
  }
  if (state.prependArmed && state.prependBaselineHeight !== null && !state.prependAnchors) {
    const growth = contentHeight - state.prependBaselineHeight;
    const cleared = disarmPrepend(state);
    return growth > 0 ? emitPin(cleared, metrics, offsetY + growth, now) : stay(cleared);
  }
  return keepTailInView(state, metrics, now);
}

function keepTailInView(state: FollowState, metrics: CompleteMetrics, now: number): FollowStep {
  const { offsetY } = metrics;
  const tail = tailOffsetY(metrics);
  const hasShrunkAway = offsetY - tail > STICK_TO_BOTTOM_AT_PX;
  if (hasShrunkAway) return emitPin(state, metrics, tail, now);
  if (!state.following) return stay(state);
  if (tail - offsetY <= STICK_TO_BOTTOM_AT_PX) {
    return stay({ ...state, lastOffsetY: offsetY, pinGuard: observePostPin(state.pinGuard, offsetY, now) });
  }
  if (!state.jumpSettle || !jumpSettling(state, now)) return emitPin(state, metrics, tail, now);
  const { cap } = state.jumpSettle;
  const jumpSettle = { until: Math.min(cap, now + JUMP_SETTLE_MS), cap };
  return emitPin({ ...state, jumpSettle }, metrics, tail, now, 'explicit');
}

export function onNativePrependAnchorLayout(
  state: FollowState,
  metrics: CompleteMetrics,
  topOf: TopOfRow,
  now: number,
): FollowStep {
  const resolved =
    state.prependArmed && state.prependAnchors && resolvePrependShift(state.prependAnchors, topOf);
  if (!resolved) return stay(state);
  const { shift } = resolved;
  const cleared = disarmPrepend(state);
  if (Math.abs(shift) < PREPEND_SHIFT_MIN_PX) return stay(cleared);
  if (state.dragging || state.awaitingMomentum) {
    return stay({ ...cleared, prependShiftPending: (state.prependShiftPending ?? 0) + shift });
  }
  return emitPin(cleared, metrics, Math.max(0, metrics.offsetY + shift), now, 'explicit');
}

export function requestScrollToTail(state: FollowState, metrics: CompleteMetrics, now: number): FollowStep {
  const following = { ...startFollowing(state, now), ...NO_PREPEND, prependShiftPending: null };
  return emitPin(following, metrics, tailOffsetY(metrics), now, 'explicit');
}

function emitPin(
  state: FollowState,
  { offsetY }: CompleteMetrics,
  target: number,
  now: number,
  reason: PinReason = 'auto',
): FollowStep {
  const guard = releaseExpiredBackoff(observePostPin(state.pinGuard, offsetY, now), now);
  if (!canPin(guard, now, reason)) return stay({ ...state, lastOffsetY: offsetY, pinGuard: guard });
  return {
    state: {
      ...state,
      lastOffsetY: target,
      pendingWrite: { offsetY: target, at: now },
      pinGuard: recordPin(guard, { from: offsetY, target }, now, reason),
    },
    scrollToOffsetY: target,
  };
}

function stay(state: FollowState): FollowStep {
  return { state, scrollToOffsetY: null };
}

function settleWindow(now: number): FollowState['jumpSettle'] {
  return { until: now + JUMP_SETTLE_MS, cap: now + JUMP_SETTLE_CAP_MS };
}

function jumpSettling({ jumpSettle, dragging }: FollowState, now: number): boolean {
  return jumpSettle !== null && !dragging && now <= jumpSettle.until;
}
