import { useEffect, useRef } from 'react';
import { useLatest } from '@/loading/useLatest';
import { useScreenInFront } from './useScreenActive';

/** Calls back when the user comes back to the calling screen from another one. */
export function useReturn(callback: () => void): void {
  const isInFront = useScreenInFront();
  const wasAway = useRef(false);
  const latest = useLatest(callback);
  useEffect(() => {
    if (isInFront && wasAway.current) latest.current();
    wasAway.current = !isInFront;
  }, [isInFront, latest]);
}
