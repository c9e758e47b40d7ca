import { expect, test } from 'vitest';
import { formatSearchHitTime } from './searchHitTime';

test.each([
  ['2026-03-07T09:05', '03-07 09:05'],
  ['2025-12-31T23:59', '2025-12-31'],
  ['some day', ''],
  [undefined, ''],
])('%s is written as "%s"', (time, written) => {
  expect(formatSearchHitTime(time, new Date('2026-05-01T12:00'))).toBe(written);
});
