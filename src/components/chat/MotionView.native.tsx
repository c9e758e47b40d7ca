/** An animated view that the phone's native driver moves, so that no frame causes a render. */
import { useEffect, useMemo } from 'react';
import { Animated } from 'react-native';
import type { MotionViewProps } from './MotionView';
import type { Motion } from './motion';

export function MotionView({ motion, style, ...rest }: MotionViewProps) {
  // Each new motion gets a new animation, which begins at its own start.
  const { animation, look } = useMemo(() => prepare(motion), [motion]);
  useEffect(() => {
    animation.start();
    return () => animation.stop();
  }, [animation]);
  return <Animated.View {...rest} style={[style, look]} />;
}

function prepare({ from, to, durationMs, delayMs = 0, repeats }: Motion) {
  const progress = new Animated.Value(0);
  const towards = (toValue: number) =>
    Animated.timing(progress, { toValue, duration: durationMs, useNativeDriver: true, isInteraction: false });
  const between = (start = 1, end = 1) =>
    progress.interpolate({ inputRange: [0, 1], outputRange: [start, end] });
  const movement = repeats ? Animated.loop(Animated.sequence([towards(1), towards(0)])) : towards(1);
  return {
    animation: delayMs > 0 ? Animated.sequence([Animated.delay(delayMs), movement]) : movement,
    look: {
      opacity: between(from.opacity, to.opacity),
      transform: [{ scale: between(from.scale, to.scale) }],
    },
  };
}
