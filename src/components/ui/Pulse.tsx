/** Fades its content out and in without end. The browser does it off the script's thread, which streaming text needs. */
import { type ReactNode, useEffect, useRef } from 'react';
import { View } from 'react-native';

export type PulseProps = {
  /** Of one way. */
  fadeMs: number;
  /** At its faintest. */
  opacity: number;
  children: ReactNode;
};

export function Pulse({ fadeMs, opacity, children }: PulseProps) {
  const view = useRef<View>(null);
  useEffect(() => {
    const element: unknown = view.current;
    if (!(element instanceof HTMLElement) || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    const fading = element.animate?.(
      { opacity: [1, opacity] },
      {
        duration: fadeMs,
        easing: 'ease-in-out',
        direction: 'alternate',
        iterations: Number.POSITIVE_INFINITY,
      },
    );
    return () => fading?.cancel();
  }, [fadeMs, opacity]);
  return <View ref={view}>{children}</View>;
}
