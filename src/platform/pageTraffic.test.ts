import { expect, test } from 'vitest';
import { measurePageTraffic } from './pageTraffic';

/** How many messages are accepted in ten seconds from a page that posts one every `everyMs`. */
function acceptedMessages({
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

test('a page may post in every frame, but not flood the app with many or heavy messages', () => {
  expect(acceptedMessages({ everyMs: 4 })).toBe(2500);
  expect(acceptedMessages({ everyMs: 1000, chars: 8_000_000 })).toBe(10);
  expect(acceptedMessages({ everyMs: 0.01 })).toBeLessThan(1100);
  expect(acceptedMessages({ everyMs: 10, chars: 8_000_000 })).toBeLessThan(4);
  expect(acceptedMessages({ everyMs: 1000, readingMs: 1000 })).toBeLessThan(4);
});
