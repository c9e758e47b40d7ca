import { useEffect, useRef } from 'react';
import { useLatest } from '@/loading/useLatest';
import { useScreenActive } from './useScreenActive';

/** Calls back when the user comes back to the calling screen from another one, another tab or another app. */
export function useReturn(callback: () => void): void {
  const isInUse = useScreenActive();
  const wasAway = useRef(false);
  const latest = useLatest(callback);
  useEffect(() => {
    if (isInUse && wasAway.current) latest.current();
    wasAway.current = !isInUse;
  }, [isInUse, latest]);
}
