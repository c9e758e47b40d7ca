/** The rules for swiping a row: when a touch is a swipe, and where the row comes to rest. */

export type Swipe = {
  /** "undecided" until the finger has moved far enough in one direction. */
  phase: 'undecided' | 'swiping' | 'given up';
  fromX: number;
  fromY: number;
  /** Whether the actions were open when it began. */
  wasOpen: boolean;
};

const SWIPE_MIN_PT = 24;
/** After moving this far vertically, the touch scrolls the page. */
const GIVE_UP_PT = 12;
const TURN_PT = 48;

export function nextSwipe(swipe: Swipe, x: number, y: number): Swipe {
  if (Math.abs(y - swipe.fromY) >= GIVE_UP_PT) return { ...swipe, phase: 'given up' };
  return Math.abs(x - swipe.fromX) >= SWIPE_MIN_PT ? { ...swipe, phase: 'swiping' } : swipe;
}

/** Returns the row's offset under the finger. It stays between the two resting positions. */
export function swipedTo({ fromX, wasOpen }: Swipe, x: number, actionsWidth: number): number {
  const offset = x - fromX - (wasOpen ? actionsWidth : 0);
  return Math.min(0, Math.max(-actionsWidth, offset));
}

/** Whether the actions are open after the finger is lifted. */
export function swipeOpens({ fromX, wasOpen }: Swipe, x: number): boolean {
  return wasOpen ? x - fromX < TURN_PT : fromX - x > TURN_PT;
}
