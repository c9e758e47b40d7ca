/** Decides whether several fingers zoom the picture or control the computer's pointer. */
import { distance, midpoint, type Point, type TwoTouches } from './remoteViewport';

/** "direct" points where the finger is. "trackpad" moves the pointer from its last position. */
export type InputMode = 'direct' | 'trackpad';

export type TouchRoute = {
  pinching: boolean;
  /** The positions at which the first two fingers touched the surface. */
  start: TwoTouches | null;
};

type TouchAction = 'feed' | 'start-pinch' | 'pinch' | 'end-pinch' | 'ignore';

const PINCH_SLOP_PX = 24;

export const initialTouchRoute = (): TouchRoute => ({ pinching: false, start: null });

export function firstTwo([first, second]: readonly Point[]): TwoTouches | null {
  return first && second ? [first, second] : null;
}

export function routeTouches(
  route: TouchRoute,
  mode: InputMode,
  touches: readonly Point[],
): { route: TouchRoute; action: TouchAction } {
  if (touches.length === 0) {
    return { route: initialTouchRoute(), action: route.pinching ? 'end-pinch' : 'feed' };
  }
  const now = firstTwo(touches);
  if (route.pinching) return { route, action: now ? 'pinch' : 'ignore' };
  if (!now) return { route, action: 'feed' };
  const { start } = route;
  if (!start) return { route: { pinching: false, start: now }, action: 'feed' };

  const spread = Math.abs(distance(...now) - distance(...start));
  // On a trackpad, two fingers that move together scroll.
  const shift = mode === 'direct' ? distance(midpoint(...now), midpoint(...start)) : 0;
  return Math.max(spread, shift) > PINCH_SLOP_PX
    ? { route: { pinching: true, start }, action: 'start-pinch' }
    : { route, action: 'feed' };
}
