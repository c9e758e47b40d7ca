import { expect, test } from 'vitest';
import { socketRecoveryDelay } from './recoveryDelay';

test.each([
  [-1, 500, 1_000],
  [0, 500, 1_000],
  [1, 1_000, 2_000],
  [4, 8_000, 16_000],
  [5, 15_000, 30_000],
  [5_000, 15_000, 30_000],
])('attempt %i waits %i to %i ms', (attempt, shortest, longest) => {
  expect([socketRecoveryDelay(attempt, 0), socketRecoveryDelay(attempt, 1)]).toEqual([shortest, longest]);
});
