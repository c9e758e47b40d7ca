import { useEffect, useState } from 'react';
import { useScreenActive } from './useScreenActive';

/** The time, for views that watch a deadline. It stands still while their screen is not in use. */
export function useNow(intervalMs = 5000): number {
  const active = useScreenActive();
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
