import { useEffect, useState } from 'react';
import { useScreenActive } from './useScreenActive';

/**
 * The time, for views that watch a deadline. It stands still while their screen is not in use, or there is no deadline:
 * each tick draws the caller.
 */
export function useNow(intervalMs = 5000, hasDeadline = true): number {
  const active = useScreenActive() && hasDeadline;
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (!active) return;
    const tick = () => setNow(Date.now());
    tick();
    const timer = setInterval(tick, intervalMs);
    return () => clearInterval(timer);
  }, [active, intervalMs]);
  return now;
}
