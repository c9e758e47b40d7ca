import { expect, test } from 'vitest';
import { measurePageTraffic } from './pageTraffic';

/** How many messages a page gets through in ten seconds when it posts one every so often. */
function heard({
  everyMs,
  chars = 1,
  readingMs = 0,
}: {
  everyMs: number;
  chars?: number;
  readingMs?: number;
}) {
  let now = 0;
  const isWithinLimit = measurePageTraffic(() => now);
  let count = 0;
  for (; now < 10_000 && isWithinLimit(chars, readingMs); now += everyMs) count++;
  return count;
}

test('a page may say something in every frame, but not flood the app with many or heavy messages', () => {
  expect(heard({ everyMs: 4 })).toBe(2500);
  expect(heard({ everyMs: 1000, chars: 8_000_000 })).toBe(10);
  expect(heard({ everyMs: 0.01 })).toBeLessThan(1100);
  expect(heard({ everyMs: 10, chars: 8_000_000 })).toBeLessThan(4);
  expect(heard({ everyMs: 1000, readingMs: 1000 })).toBeLessThan(4);
});
