/** The time and its timers, handed to whatever waits, so that a test can let time pass. */
export type Clock = {
  /** In milliseconds; it never goes back. */
  now(): number;
  /** Gives the function that calls `run` off. */
  after(delayMs: number, run: () => void): () => void;
};

export const systemClock: Clock = {
  now: () => performance.now(),
  after: (delayMs, run) => {
    const timer = setTimeout(run, delayMs);
    return () => clearTimeout(timer);
  },
};
