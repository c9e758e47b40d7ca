/** A row that can be swiped to the left, to reveal the actions behind its right edge. */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Animated, type GestureResponderEvent, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useReduceMotion } from '@/hooks/useReduceMotion';
import { nextSwipe, type Swipe, swipedTo, swipeOpens } from './swipe';

const SETTLE_MS = 200;

export function SwipeRow({
  open,
  enabled,
  actionsWidth,
  actions,
  children,
  onSwipeStart,
  onSwipeEnd,
}: {
  open: boolean;
  enabled: boolean;
  actionsWidth: number;
  actions: ReactNode;
  children: ReactNode;
  /** `opens` is true if the swipe moves towards the actions. */
  onSwipeStart: (opens: boolean) => void;
  onSwipeEnd: (open: boolean) => void;
}) {
  const reducedMotion = useReduceMotion();
  const [offset] = useState(() => new Animated.Value(0));
  const swipe = useRef<Swipe | null>(null);
  const duration = reducedMotion ? 0 : SETTLE_MS;

  useEffect(() => {
    // During a swipe, the finger sets the offset.
    if (swipe.current?.phase !== 'swiping') slide(offset, open ? -actionsWidth : 0, duration);
  }, [open, actionsWidth, offset, duration]);

  const begin = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => {
    swipe.current = { phase: 'undecided', fromX: pageX, fromY: pageY, wasOpen: open };
    return false;
  };
  const takeOver = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => {
    if (!enabled || swipe.current?.phase !== 'undecided') return false;
    swipe.current = nextSwipe(swipe.current, pageX, pageY);
    return swipe.current.phase === 'swiping';
  };
  const end = (isOpen: boolean) => {
    swipe.current = null;
    slide(offset, isOpen ? -actionsWidth : 0, duration);
    onSwipeEnd(isOpen);
  };

  return (
    <View
      style={styles.clip}
      onStartShouldSetResponderCapture={begin}
      onMoveShouldSetResponderCapture={takeOver}
      onResponderGrant={({ nativeEvent: { pageX } }) => {
        if (swipe.current) onSwipeStart(!swipe.current.wasOpen && pageX < swipe.current.fromX);
      }}
      onResponderMove={({ nativeEvent: { pageX } }) => {
        if (swipe.current) offset.setValue(swipedTo(swipe.current, pageX, actionsWidth));
      }}
      onResponderTerminationRequest={() => false}
      onResponderRelease={({ nativeEvent: { pageX } }) => {
        if (swipe.current) end(swipeOpens(swipe.current, pageX));
      }}
      onResponderTerminate={() => {
        if (swipe.current) end(swipe.current.wasOpen);
      }}
    >
      <Animated.View style={{ transform: [{ translateX: offset }] }}>
        {children}
        <View style={styles.actions(actionsWidth)}>{actions}</View>
      </Animated.View>
    </View>
  );
}

function slide(offset: Animated.Value, toValue: number, duration: number): void {
  // Phones would hit-test the buttons at their old position after a natively driven animation.
  Animated.timing(offset, { toValue, duration, useNativeDriver: false }).start();
}

const styles = StyleSheet.create({
  // A browser would otherwise scroll or select text instead of swiping.
  clip: { overflow: 'hidden', _web: { touchAction: 'pan-y', userSelect: 'none' } },
  actions: (width: number) => ({ position: 'absolute', top: 0, bottom: 0, left: '100%', width }),
});
