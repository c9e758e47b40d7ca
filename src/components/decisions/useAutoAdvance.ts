import { useEffect, useRef } from 'react';

/** Long enough for the user to see what they picked. */
const ADVANCE_AFTER_MS = 160;

/** Moves on to another question a moment after an option was picked, unless the view has gone by then. */
export function useAutoAdvance(go: (index: number) => void): (index: number) => void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  return (index) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => go(index), ADVANCE_AFTER_MS);
  };
}
