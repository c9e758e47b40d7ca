import { useEffect, useState } from 'react';

const TICK_MS = 1000;

/** The time, every second while `active`; otherwise it stands still. */
export function useNowTicker(active: boolean): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (!active) return;
    const tick = () => setNow(Date.now());
    tick();
    const timer = setInterval(tick, TICK_MS);
    return () => clearInterval(timer);
  }, [active]);
  return now;
}
