/** When a touch on a row is a swipe, and where it leaves the row. */

export type Swipe = {
  /** Undecided until the finger has moved far enough, one way or the other. */
  phase: 'undecided' | 'swiping' | 'given up';
  fromX: number;
  fromY: number;
  /** The actions were open when it began. */
  wasOpen: boolean;
};

const SWIPE_MIN_PT = 24;
/** The page scrolls from here on. */
const GIVE_UP_PT = 12;
const TURN_PT = 48;

export function nextSwipe(swipe: Swipe, x: number, y: number): Swipe {
  if (Math.abs(y - swipe.fromY) >= GIVE_UP_PT) return { ...swipe, phase: 'given up' };
  return Math.abs(x - swipe.fromX) >= SWIPE_MIN_PT ? { ...swipe, phase: 'swiping' } : swipe;
}

/** The row's offset under the finger. It never goes further than its two resting places. */
export function swipedTo({ fromX, wasOpen }: Swipe, x: number, actionsWidth: number): number {
  const offset = x - fromX - (wasOpen ? actionsWidth : 0);
  return Math.min(0, Math.max(-actionsWidth, offset));
}

/** Whether the actions are open once the finger is lifted. */
export function swipeOpens({ fromX, wasOpen }: Swipe, x: number): boolean {
  return wasOpen ? x - fromX < TURN_PT : fromX - x > TURN_PT;
}
