/**
 * When a drag moves a sheet and when it closes it, and how keys and focus behave in framed overlays.
 * Distances are in layout units, speeds in layout units a second. The rules of the drag run on the animation
 * thread too.
 */

export const SHEET_DISMISS = {
  /** The share of the sheet's height or width that a drag must cover to close it. */
  downRatio: 0.25,
  rightRatio: 0.35,
  /** A flick of at least this speed and length closes it sooner. */
  velocity: 800,
  minFlick: 16,
  /** A touch that moves less than this is no drag. */
  activate: 10,
} as const;

/** The spring that moves a released sheet back to rest. */
export const SPRING = { damping: 26, stiffness: 260, mass: 0.9 } as const;

/** The opacity that the backdrop keeps at least while a sheet is dragged away, until it has closed. */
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
  /** Scroll offset of the content under the finger. */
  scrollTop: number;
  allowRight: boolean;
}): SheetAxis | null {
  'worklet';
  if (Math.abs(dx) < SHEET_DISMISS.activate && Math.abs(dy) < SHEET_DISMISS.activate) return null;
  if (Math.abs(dy) >= Math.abs(dx)) return dy > 0 && scrollTop <= 0 ? 'down' : null;
  return allowRight && dx > 0 ? 'right' : null;
}

/** Returns how far the sheet follows the finger. It resists a drag in the opposite direction. */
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
  /** The sheet's height or width, along the drag's axis. */
  size: number;
}): 'close' | 'settle' {
  'worklet';
  if (size <= 0 || distance <= 0) return 'settle';
  const ratio = axis === 'down' ? SHEET_DISMISS.downRatio : SHEET_DISMISS.rightRatio;
  const isFlick = distance >= SHEET_DISMISS.minFlick && velocity >= SHEET_DISMISS.velocity;
  return distance >= size * ratio || isFlick ? 'close' : 'settle';
}

/** The backdrop fades as the sheet is dragged out. */
export function backdropOpacity(
  { x, y }: { x: number; y: number },
  { width, height }: { width: number; height: number },
): number {
  'worklet';
  if (height <= 0) return 1;
  return 1 - Math.min(1 - LEAST_BACKDROP, Math.max(0, y / height, x / Math.max(1, width)));
}

/** Whether the key closes an overlay: Escape, or one that goes back in a browser. */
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

/**
 * Returns the index of the control that gets the focus next, wrapping around at both ends. `current` is -1
 * while none has it. Returns -1 if `count` is 0.
 */
export function trapFocusIndex(current: number, count: number, backwards: boolean): number {
  if (count <= 0) return -1;
  if (current < 0) return backwards ? count - 1 : 0;
  return (current + (backwards ? count - 1 : 1)) % count;
}
