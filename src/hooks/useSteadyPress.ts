/**
 * For a button that approves something. It may appear, move or change what it approves just before a press that was meant
 * for another place, so it takes none until both have stood still for a moment.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import type { View } from 'react-native';

/** Longer than a double click. */
const STEADY_AFTER_MS = 800;
const LOOK_EVERY_MS = 100;

export function useSteadyPress(view: RefObject<View | null>, approved: unknown, onPress: () => void) {
  const [steady, setSteady] = useState<unknown>(null);
  const stand = useRef({ place: '', since: 0 });

  useEffect(() => {
    stand.current = { place: '', since: 0 };
    const look = () =>
      view.current?.measureInWindow((x, y) => {
        const now = performance.now();
        const place = placeOf(x, y);
        if (place !== stand.current.place) stand.current = { place, since: now };
        setSteady(now - stand.current.since >= STEADY_AFTER_MS ? approved : null);
      });
    const looking = setInterval(look, LOOK_EVERY_MS);
    return () => clearInterval(looking);
  }, [view, approved]);

  const press = () => {
    const { place, since } = stand.current;
    if (performance.now() - since < STEADY_AFTER_MS) return;
    // The view may have moved since the last check.
    view.current?.measureInWindow((x, y) => {
      if (placeOf(x, y) === place) onPress();
    });
  };
  return { isSteady: steady === approved, press };
}

const placeOf = (x: number, y: number) => `${Math.round(x)} ${Math.round(y)}`;
