import { setTimeout as delay } from 'node:timers/promises';

/** Everything on the machine that waits or reads the time uses a clock like this, so that a test can skip an hour. */
export type Clock = {
  now(): number;
  /** Resolves early, and without an error, when the signal is aborted. */
  sleep(ms: number, signal?: AbortSignal): Promise<void>;
};

/** A clock that can be set wrong while the machine runs. */
export class AdjustableClock implements Clock {
  offsetMs = 0;

  constructor(private readonly clock: Clock) {}

  now = () => this.clock.now() + this.offsetMs;
  sleep = (ms: number, signal?: AbortSignal) => this.clock.sleep(ms, signal);
}

export const realClock: Clock = {
  now: Date.now,
  sleep: (ms, signal) => delay(ms, undefined, { signal }).catch(() => undefined),
};
