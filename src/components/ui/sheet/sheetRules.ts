/**
 * When a drag moves a sheet and when it closes it, and what keys and focus do in framed overlays. Distances are in layout
 * units, speeds in layout units a second. The drag's rules run on the animation thread too.
 */

export const SHEET_DISMISS = {
  /** The shares of the sheet's height and width that a drag must cover to close it. */
  downRatio: 0.25,
  rightRatio: 0.35,
  /** A quick flick closes it sooner. */
  velocity: 800,
  minFlick: 16,
  /** A touch that moves less is no drag. */
  activate: 10,
} as const;

/** Takes a released sheet back to rest. */
export const SPRING = { damping: 26, stiffness: 260, mass: 0.9 } as const;

/** A sheet that is dragged away still leaves this much of its backdrop, until it is closed. */
const LEAST_BACKDROP = 0.4;

export type FramePlacement = 'bottom' | 'center' | 'side';
export type SheetAxis = 'down' | 'right';

export function sheetPlacement(kind: 'picker' | 'route', split: boolean): FramePlacement {
  if (!split) return 'bottom';
  return kind === 'route' ? 'side' : 'center';
}

export function frameIsModal(frame: FramePlacement): boolean {
  return frame !== 'side';
}

export function sheetDragAxis({
  dx,
  dy,
  scrollTop,
  allowRight,
}: {
  dx: number;
  dy: number;
  /** How far the content under the finger is scrolled. */
  scrollTop: number;
  allowRight: boolean;
}): SheetAxis | null {
  'worklet';
  if (Math.abs(dx) < SHEET_DISMISS.activate && Math.abs(dy) < SHEET_DISMISS.activate) return null;
  if (Math.abs(dy) >= Math.abs(dx)) return dy > 0 && scrollTop <= 0 ? 'down' : null;
  return allowRight && dx > 0 ? 'right' : null;
}

/** How far the sheet follows: against the way out it resists. */
export function sheetDragOffset(distance: number): number {
  'worklet';
  return distance >= 0 ? distance : distance / 3;
}

export function sheetReleaseDecision({
  axis,
  distance,
  velocity,
  size,
}: {
  axis: SheetAxis;
  distance: number;
  velocity: number;
  /** The sheet's height or width, along the axis. */
  size: number;
}): 'close' | 'settle' {
  'worklet';
  if (size <= 0 || distance <= 0) return 'settle';
  const ratio = axis === 'down' ? SHEET_DISMISS.downRatio : SHEET_DISMISS.rightRatio;
  const isFlick = distance >= SHEET_DISMISS.minFlick && velocity >= SHEET_DISMISS.velocity;
  return distance >= size * ratio || isFlick ? 'close' : 'settle';
}

/** The backdrop fades with the part of the sheet that is dragged out. */
export function backdropOpacity(
  { x, y }: { x: number; y: number },
  { width, height }: { width: number; height: number },
): number {
  'worklet';
  if (height <= 0) return 1;
  return 1 - Math.min(1 - LEAST_BACKDROP, Math.max(0, y / height, x / Math.max(1, width)));
}

/** Escape, and the keys that go back in a browser. */
export function isDismissKey({
  key,
  metaKey,
  altKey,
}: {
  key: string;
  metaKey: boolean;
  altKey: boolean;
}): boolean {
  return key === 'Escape' || (key === '[' && metaKey) || (key === 'ArrowLeft' && altKey);
}

export function sidePaneOwnsKey(first: boolean, second: boolean): boolean {
  return first || second;
}

/** The next of `count` controls for the focus, round in a circle. `current` is -1 while none has it, and so is the answer if there is none. */
export function trapFocusIndex(current: number, count: number, backwards: boolean): number {
  if (count <= 0) return -1;
  if (current < 0) return backwards ? count - 1 : 0;
  return (current + (backwards ? count - 1 : 1)) % count;
}
