import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { keyboardEvents } from '@/platform/softKeyboard';
import type { LayoutRect } from '../layout/computeLayout';
import { trackAnchorAcrossKeyboard } from './trackAnchorAcrossKeyboard';

type Measurable = {
  measureInWindow?(callback: (x: number, y: number, width: number, height: number) => void): void;
};
export type AnchorRef = RefObject<Measurable | null>;

/**
 * Returns the control's position in the window, or null until it is measured. `place` must change whenever
 * the page's layout does.
 */
export function useAnchorRect(anchor: AnchorRef, place: string): LayoutRect | null {
  const [rect, setRect] = useState<LayoutRect | null>(null);
  /** The result is compared before the state is set: most measurements change nothing and must not cause a render. */
  const latest = useRef<LayoutRect | null>(null);
  const measure = useEffectEvent(() => {
    anchor.current?.measureInWindow?.((x, y, width, height) => {
      const previous = latest.current;
      if (previous?.x === x && previous.y === y && previous.width === width && previous.height === height)
        return;
      latest.current = { x, y, width, height };
      setRect(latest.current);
    });
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `place` is the reason to measure again
  useEffect(() => measure(), [place]);
  useEffect(
    () =>
      trackAnchorAcrossKeyboard({
        keyboard: keyboardEvents,
        measure: () => measure(),
        setTimeout,
        clearTimeout,
      }),
    [],
  );
  return rect;
}
