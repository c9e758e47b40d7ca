import { useEffect, useState } from 'react';

/** The time, at each tick while `active`; otherwise it stands still. Unlike `useNow` it needs no screen around it. */
export function useNowTicker(active: boolean, intervalMs = 1000): number {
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
