/** Fades its content out and in, endlessly. */
import { type ReactNode, useEffect, useRef } from 'react';
import { View } from 'react-native';
import { animateForever } from './animateForever';

export type PulseProps = {
  /** Duration of the fade from full opacity to `opacity`. */
  fadeMs: number;
  /** The lowest opacity. */
  opacity: number;
  children: ReactNode;
};

export function Pulse({ fadeMs, opacity, children }: PulseProps) {
  const view = useRef<View>(null);
  useEffect(() => {
    const timing = { duration: fadeMs, easing: 'ease-in-out', direction: 'alternate' } as const;
    return animateForever(view.current, { opacity: [1, opacity] }, timing);
  }, [fadeMs, opacity]);
  return <View ref={view}>{children}</View>;
}
