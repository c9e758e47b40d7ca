/*
 * Runs `backoff` on fake timers against an attempt that fails a set number of times.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { backoff } from './backoff';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test.each([
  ['answers late', 3, false, 'answer', 4],
  ['never answers', 9, false, '5 left', 4],
  ['refuses for good', 9, true, '8 left', 1],
])('a server that %s', async (_case, failures, isFinal, outcome, tries) => {
  let left = failures;
  const attempt = vi.fn(async () => {
    // The message carries the count after the decrement: nine failures give "8 left" on the first
    // try and "5 left" on the fourth.
    if (left-- > 0) throw new Error(`${left} left`);
    return 'answer';
  });
  const result = backoff(attempt, () => isFinal).catch((error: Error) => error.message);
  await vi.runAllTimersAsync();
  expect(await result).toBe(outcome);
  expect(attempt).toHaveBeenCalledTimes(tries);
});
