import { nowOf } from '@/utils/otherClocks';
import { useNowTicker } from './useNowTicker';
import { useScreenActive } from './useScreenActive';

/**
 * The time, for views that watch a deadline. It stands still while their screen is not in use, or there is no deadline:
 * each tick draws the caller.
 */
export function useNow(intervalMs = 5000, hasDeadline = true): number {
  return useNowTicker(useScreenActive() && hasDeadline, intervalMs);
}

/** The same on the clock of a machine or the server, for views that compare it with times from there. */
export function useNowOf(
  whose: string | null | undefined,
  intervalMs?: number,
  hasDeadline?: boolean,
): number {
  return nowOf(whose, useNow(intervalMs, hasDeadline));
}
