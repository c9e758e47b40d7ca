/** The animations of a working persona. */
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { animateForever } from '@/components/ui/animateForever';
import { WORKING_BOB_MS, WORKING_SPIN_MS } from '@/sync/personas/avatarState';
import { type WobbaWorkingBobProps, type WobbaWorkingRingProps, workingRingStyle } from './workingRingStyle';

/** A circle around the avatar. A quarter is left out while it rotates. */
export function WobbaWorkingRing({ box, color, indicator }: WobbaWorkingRingProps) {
  // Called before the return below because hooks must run in every render. With 'none' the loop is
  // inactive and doesn't touch the missing view.
  const ring = useLoop(indicator === 'spinning', SPIN, { duration: WORKING_SPIN_MS });
  if (indicator === 'none') return null;
  return <View ref={ring} style={workingRingStyle(box, color, indicator)} />;
}

/** Makes its content bob up and down. */
export function WobbaWorkingBob({ active, children }: WobbaWorkingBobProps) {
  const content = useLoop(active, BOB, { duration: WORKING_BOB_MS, easing: 'ease-in-out' });
  // The wrapper stays when `active` is false, so the content keeps its place in the tree when the
  // bobbing starts or stops.
  return (
    <View ref={content} style={{ pointerEvents: 'none' }}>
      {children}
    </View>
  );
}

const SPIN: Keyframe[] = [{ transform: 'rotate(0deg)' }, { transform: 'rotate(360deg)' }];
const BOB: Keyframe[] = [
  { transform: 'none' },
  { transform: 'translateY(-1.5px) scale(1.06)' },
  { transform: 'none' },
];

/**
 * The keyframes are a dependency of the effect, so pass a constant array: a new one in each render
 * would restart the animation each time.
 */
function useLoop(
  active: boolean,
  keyframes: Keyframe[],
  { duration, easing = 'linear' }: { duration: number; easing?: string },
) {
  const view = useRef<View>(null);
  useEffect(() => {
    if (!active) return;
    // Easing set on a keyframe applies up to the next one, so the way up and the way down are each
    // eased. As an option of the whole animation it would span both.
    const eased = keyframes.map((keyframe) => ({ ...keyframe, easing }));
    return animateForever(view.current, eased, { duration });
  }, [active, keyframes, duration, easing]);
  return view;
}
