/** How far a list is from its end, and whether it follows that end: the same on phones and in a document. */

/** A list this close to its end is at it. One that overflows by no more than this can't scroll. */
export const STICK_TO_BOTTOM_AT_PX = 2;
/** Scrolling down to within this distance of the end starts following it again. */
export const STICK_TO_BOTTOM_NEAR_PX = 64;

export type TailMetrics = { scrollTop: number; scrollHeight: number; clientHeight: number };

export function tailDistancePx({ scrollTop, scrollHeight, clientHeight }: TailMetrics): number {
  const maxScroll = scrollHeight - clientHeight;
  return maxScroll <= 0 ? 0 : Math.max(0, maxScroll - scrollTop);
}

export function isAtTail(distance: number): boolean {
  return distance <= STICK_TO_BOTTOM_AT_PX;
}

export function isNearTail(distance: number): boolean {
  return distance <= STICK_TO_BOTTOM_NEAR_PX;
}

export function canScroll({ scrollHeight, clientHeight }: TailMetrics): boolean {
  return scrollHeight - clientHeight > STICK_TO_BOTTOM_AT_PX;
}

type Scroll = {
  /** An unchanged offset counts as down. */
  movedDown: boolean;
  distance: number;
  /** The event comes from the list's own write, not from the reader. */
  isEcho: boolean;
  scrollable: boolean;
};

export function nextFollowState(
  following: boolean,
  { movedDown, distance, isEcho, scrollable }: Scroll,
): boolean {
  if (isEcho) return following;
  if (!scrollable || isAtTail(distance)) return true;
  return movedDown && (following || isNearTail(distance));
}
