/** A clock that stands still until a test lets time pass. */
import type { Clock } from './clock';

export function manualClock(): Clock & { pass(ms: number): void } {
  let now = 0;
  const timers = new Set<{ at: number; run: () => void }>();
  return {
    now: () => now,
    after: (delayMs, run) => {
      const timer = { at: now + delayMs, run };
      timers.add(timer);
      return () => {
        timers.delete(timer);
      };
    },
    pass: (ms) => {
      const end = now + ms;
      for (;;) {
        // Chosen anew each round, so a timer set by a callback still runs in this pass if it falls
        // due. Equal times keep their insertion order.
        const [next] = [...timers].filter(({ at }) => at <= end).sort((a, b) => a.at - b.at);
        if (!next) break;
        timers.delete(next);
        // Set before the callback, whose new delays count from here: in `pass(100)`, a timer at 60
        // that sets one of 30 sees it run at 90.
        now = next.at;
        next.run();
      }
      now = end;
    },
  };
}
