/** An animated view that the browser moves, so that no frame causes a render. */

import { useLayoutEffect, useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import { prefersReducedMotion } from '@/platform/prefersReducedMotion';
import type { Look, Motion } from './motion';

/** The motion plays when the view mounts, and again whenever the prop is another object. */
export type MotionViewProps = ViewProps & { motion: Motion };

export function MotionView({ motion, style, ...rest }: MotionViewProps) {
  const view = useRef<View>(null);
  useLayoutEffect(() => {
    const element = view.current;
    if (!(element instanceof HTMLElement) || prefersReducedMotion()) return;
    const animation = element.animate([keyframeOf(motion.from), keyframeOf(motion.to)], {
      duration: motion.durationMs,
      delay: motion.delayMs ?? 0,
      easing: 'ease-in-out',
      fill: 'backwards',
      ...(motion.repeats && { iterations: Number.POSITIVE_INFINITY, direction: 'alternate' }),
    });
    return () => animation.cancel();
  }, [motion]);
  return <View {...rest} ref={view} style={[style, { opacity: motion.to.opacity }]} />;
}

function keyframeOf({ opacity, scale }: Look): Keyframe {
  return scale === undefined ? { opacity } : { opacity, transform: `scale(${scale})` };
}
