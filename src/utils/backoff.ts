/** Tries again after growing pauses; the last failure reaches the caller. */
import { pause } from './pause';

const PAUSES_MS: readonly number[] = [500, 1_500, 4_000];

/** @param isFinal returns true for failures that another try can't change */
export async function backoff<T>(
  attempt: () => Promise<T>,
  isFinal: (error: unknown) => boolean = () => false,
  pausesMs = PAUSES_MS,
): Promise<T> {
  for (const pauseMs of pausesMs) {
    try {
      return await attempt();
    } catch (error) {
      if (isFinal(error)) throw error;
    }
    await pause(pauseMs);
  }
  return attempt();
}
