/** The time and its timers, handed to whatever waits, so that a test can let time pass. */
export type Clock = {
  /** In milliseconds; it never goes back. */
  now(): number;
  /** Returns the function that cancels `run`. */
  after(delayMs: number, run: () => void): () => void;
};

export const systemClock: Clock = {
  now: () => performance.now(),
  after: (delayMs, run) => {
    const timer = setTimeout(run, delayMs);
    return () => clearTimeout(timer);
  },
};

/**
 * The age of something that this device has dated. Infinite for a moment in the future, which means that the clock was set
 * back.
 */
export function elapsedSince(then: number, now = Date.now()): number {
  return now >= then ? now - then : Number.POSITIVE_INFINITY;
}
