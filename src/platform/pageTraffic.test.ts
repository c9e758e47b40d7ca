import { expect, test } from 'vitest';
import { createPageReader } from './pageTraffic';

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
  const read = createPageReader(() => now);
  const text = 'x'.repeat(chars);
  // Also counts what the conversion takes.
  const getData = () => ({
    toJSON() {
      now += readingMs;
      return text;
    },
  });
  let count = 0;
  for (; now < 10_000 && read(getData); now += everyMs - readingMs) count++;
  return count;
}

test('a page may post in every frame, but not flood the app with many or heavy messages', () => {
  expect(acceptedMessages({ everyMs: 4 })).toBe(2500);
  expect(acceptedMessages({ everyMs: 1000, chars: 8_000_000 })).toBe(10);
  expect(acceptedMessages({ everyMs: 0.01 })).toBeLessThan(1100);
  expect(acceptedMessages({ everyMs: 10, chars: 8_000_000 })).toBeLessThan(4);
  expect(acceptedMessages({ everyMs: 1000, readingMs: 1000 })).toBeLessThan(4);
});

test('a message arrives as JSON would have it, and a text that is none as it is', () => {
  const read = createPageReader(() => 0);
  const cycle: { self?: object } = {};
  cycle.self = cycle;
  const cases: [posted: unknown, message: unknown][] = [
    ['{"type":"send"}', { type: 'send' }],
    ['link:/a', 'link:/a'],
    [{ at: new Date(0), call: undefined }, { at: '1970-01-01T00:00:00.000Z' }],
    [cycle, undefined],
  ];
  for (const [posted, message] of cases) expect(read(() => posted)).toEqual({ message });
});
