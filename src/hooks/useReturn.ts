import { useEffect, useRef } from 'react';
import { useScreenInFront } from './useScreenActive';

/** Calls back when the user comes back to the calling screen from another one. */
export function useReturn(callback: () => void): void {
  const isInFront = useScreenInFront();
  const wasAway = useRef(false);
  // Not an effect event: under `memo()` that would keep calling the first render's callback.
  const latest = useRef(callback);
  useEffect(() => {
    latest.current = callback;
  });
  useEffect(() => {
    if (isInFront && wasAway.current) latest.current();
    wasAway.current = !isInFront;
  }, [isInFront]);
}
