import Animated, { useReducedMotion } from 'react-native-reanimated';
import type { PulseProps } from './Pulse';

export type { PulseProps };

export function Pulse({ fadeMs, opacity, children }: PulseProps) {
  const still = useReducedMotion();
  return (
    <Animated.View
      style={{
        animationName: { from: { opacity: 1 }, to: { opacity } },
        animationDuration: fadeMs,
        animationTimingFunction: 'ease-in-out',
        animationDirection: 'alternate',
        animationIterationCount: 'infinite',
        animationPlayState: still ? 'paused' : 'running',
      }}
    >
      {children}
    </Animated.View>
  );
}
