/*
 * Pins how the time and the length of a call are written.
 */
import { expect, test } from 'vitest';
import { formatCallTime, formatDuration } from './callTimes';

test('a call of today has only a time', () => {
  const at = new Date(2025, 2, 5, 9, 7).getTime();
  expect(formatCallTime(at, new Date(2025, 2, 5, 23, 59).getTime())).toBe('09:07');
  // The same day a year later is not today, so the date appears; month 2 counts from 0 and is
  // March.
  expect(formatCallTime(at, new Date(2026, 2, 5, 9, 7).getTime())).toBe('3/5 09:07');
  expect(formatDuration(125)).toBe('2:05');
});
