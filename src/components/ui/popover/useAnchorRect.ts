import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { keyboardEvents } from '@/platform/softKeyboard';
import type { LayoutRect } from '../layout/computeLayout';
import { trackAnchorAcrossKeyboard } from './trackAnchorAcrossKeyboard';

type Measurable = {
  measureInWindow?(callback: (x: number, y: number, width: number, height: number) => void): void;
};
export type AnchorRef = RefObject<Measurable | null>;

/** Where the control lies in the window; null until it is measured. `place` changes whenever the page is laid out anew. */
export function useAnchorRect(anchor: AnchorRef, place: string): LayoutRect | null {
  const [rect, setRect] = useState<LayoutRect | null>(null);
  /** Compared before the state is touched: most measurements find the anchor where it was, and must draw nothing. */
  const latest = useRef<LayoutRect | null>(null);
  const measure = useEffectEvent(() => {
    anchor.current?.measureInWindow?.((x, y, width, height) => {
      const held = latest.current;
      if (held?.x === x && held.y === y && held.width === width && held.height === height) return;
      latest.current = { x, y, width, height };
      setRect(latest.current);
    });
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new place is the reason to measure again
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
