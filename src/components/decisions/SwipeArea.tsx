/** Turns pages when a finger swipes sideways over its content. */
import { type ReactNode, useEffect, useState } from 'react';
import { type GestureResponderEvent, PanResponder, View } from 'react-native';
import { swipeDelta } from '@/attention/decisionPages';

type SwipeAreaProps = {
  /** 1 for the next page, -1 for the previous one. */
  onSwipe: (step: 1 | -1) => void;
  children: ReactNode;
};

/** How far a finger moves before it is a swipe and no longer a press; further up or down than this it scrolls. */
const BEGINS_AFTER = 20;
const SCROLLS_AFTER = 12;

export function SwipeArea({ onSwipe, children }: SwipeAreaProps) {
  const [swipes] = useState(createSwipes);
  useEffect(() => swipes.listen(onSwipe));
  return <View {...swipes.handlers}>{children}</View>;
}

function createSwipes() {
  let listener: SwipeAreaProps['onSwipe'] = () => {};
  const { panHandlers: handlers } = PanResponder.create({
    onMoveShouldSetPanResponderCapture: (event, { dx, dy }) =>
      !isMouse(event) && Math.abs(dx) >= BEGINS_AFTER && Math.abs(dy) < SCROLLS_AFTER,
    onPanResponderRelease: (_event, { dx, dy, vx }) => {
      const step = swipeDelta(dx, dy, vx * 1000);
      if (step !== 0) listener(step);
    },
  });
  return {
    handlers,
    listen(next: typeof listener) {
      listener = next;
    },
  };
}

/** A mouse that is dragged selects text. */
function isMouse({ nativeEvent }: GestureResponderEvent): boolean {
  return 'type' in nativeEvent && String(nativeEvent.type).startsWith('mouse');
}
