/*
 * Draws the moving parts of a working avatar with Reanimated's CSS-style animations: a ring that
 * spins or stands still, and a wrapper that bobs its content. The animations are constant styles,
 * so nothing is started or stopped by hand; leaving out the animated view ends them.
 */
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { WORKING_BOB_MS, WORKING_SPIN_MS } from '@/sync/personas/avatarState';
import { type WobbaWorkingBobProps, type WobbaWorkingRingProps, workingRingStyle } from './workingRingStyle';

export type { WobbaWorkingBobProps, WobbaWorkingRingProps };

const SPIN = {
  animationName: { from: { transform: [{ rotate: '0deg' }] }, to: { transform: [{ rotate: '360deg' }] } },
  animationDuration: WORKING_SPIN_MS,
  animationTimingFunction: 'linear',
  animationIterationCount: 'infinite',
} as const;

/**
 * Spells out both transforms, though they change nothing, so that every step of the bob lists the
 * same ones in the same order. It is both the first and the last step, so the loop repeats without
 * a jump.
 */
const REST = { transform: [{ translateY: 0 }, { scale: 1 }] };
const BOB = {
  animationName: { from: REST, '50%': { transform: [{ translateY: -1.5 }, { scale: 1.06 }] }, to: REST },
  animationDuration: WORKING_BOB_MS,
  animationTimingFunction: 'ease-in-out',
  animationIterationCount: 'infinite',
  pointerEvents: 'none',
} as const;

export function WobbaWorkingRing({ box, color, indicator }: WobbaWorkingRingProps) {
  if (indicator === 'none') return null;
  const ring = workingRingStyle(box, color, indicator);
  return indicator === 'spinning' ? <Animated.View style={[ring, SPIN]} /> : <View style={ring} />;
}

export function WobbaWorkingBob({ active, children }: WobbaWorkingBobProps) {
  return active ? <Animated.View style={BOB}>{children}</Animated.View> : children;
}
