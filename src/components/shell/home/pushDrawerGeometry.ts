/** The width of the phone's drawer, the swipes that it takes, and where it comes to rest. Lengths are in points. */

/** An opening swipe must begin within this distance of the left edge. */
export const PUSH_DRAWER_EDGE_WIDTH = 20;
export const PUSH_DRAWER_MAX_WIDTH = 340;
/** Width of the part of the page that stays visible beside the open drawer. */
export const PUSH_DRAWER_MIN_PEEK = 56;
export const PUSH_DRAWER_PAGE_RADIUS = 20;

const WINDOW_SHARE = 0.82;
const CLAIM_DISTANCE = 8;
/** A swipe must go this many times further across than down, so that scrolling still works. */
const CLAIM_SLOPE = 1.2;
/** In points a millisecond. */
const FLING_VELOCITY = 0.3;

export function pushDrawerWidth(windowWidth: number): number {
  if (!Number.isFinite(windowWidth)) return 0;
  const share = Math.round(windowWidth * WINDOW_SHARE);
  return Math.max(0, Math.min(share, PUSH_DRAWER_MAX_WIDTH, windowWidth - PUSH_DRAWER_MIN_PEEK));
}

export function pushDrawerClaimsMove(open: boolean, dx: number, dy: number): boolean {
  const towards = open ? -dx : dx;
  return towards >= CLAIM_DISTANCE && towards > CLAIM_SLOPE * Math.abs(dy);
}

export function pushDrawerInEdge(x: number): boolean {
  return x >= 0 && x <= PUSH_DRAWER_EDGE_WIDTH;
}

export function pushDrawerShouldClaim(
  open: boolean,
  { dx, dy, moveX }: { dx: number; dy: number; moveX: number },
): boolean {
  return pushDrawerClaimsMove(open, dx, dy) && (open || pushDrawerInEdge(moveX - dx));
}

/** Returns a progress from 0 (closed) to 1 (open). */
export function pushDrawerDragFrom(start: number, dx: number, width: number): number {
  return width > 0 ? clampProgress(clampProgress(start) + dx / width) : clampProgress(start);
}

/** Whether the drawer opens when the finger is lifted. */
export function pushDrawerSettle(progress: number, velocity: number): boolean {
  return Math.abs(velocity) >= FLING_VELOCITY ? velocity > 0 : clampProgress(progress) >= 0.5;
}

export function pushDrawerVisiblyOpen(open: boolean, shown: boolean): boolean {
  return open || shown;
}

function clampProgress(value: number): number {
  return Number.isFinite(value) ? Math.min(1, Math.max(0, value)) : 0;
}
