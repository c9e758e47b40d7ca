import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { forgetOtherClocksForTests, hasPassedFor, leadOf, noteTime, nowOf } from './otherClocks';

const HOUR = 3_600_000;
const START = Date.UTC(2030, 0, 1);

beforeEach(() => {
  forgetOtherClocksForTests();
  vi.useFakeTimers({ now: START });
});
afterEach(() => {
  vi.useRealTimers();
});

test.each([
  ['is right', 0, 0],
  ['is a day behind', -24 * HOUR, -24 * HOUR],
  ['is set ahead during use', 0, HOUR],
  ['is set back during use', 0, -HOUR],
])('a deadline passes by the clock of its machine, when that of this device %s', (_case, before, then) => {
  vi.setSystemTime(START + before);
  const deadline = START - HOUR + 60_000;
  expect(hasPassedFor('m1', deadline)).toBe(false);
  noteTime('m1', START - HOUR);
  vi.setSystemTime(START + then);
  vi.advanceTimersByTime(59_000);
  expect(hasPassedFor('m1', deadline)).toBe(false);
  vi.advanceTimersByTime(2000);
  expect(hasPassedFor('m1', deadline)).toBe(true);
  expect(hasPassedFor('m2', deadline)).toBe(false);
});

test('a message that comes late changes nothing, but a clock that was set back does', () => {
  noteTime('m1', START + 5000);
  noteTime('m1', START);
  expect(nowOf('m1')).toBe(START + 5000);
  noteTime('m1', START - 60_000);
  expect(nowOf('m1')).toBe(START - 60_000);
  expect([leadOf('m2'), nowOf('m2'), nowOf(null)]).toEqual([undefined, START, START]);
});

test('after a sleep, during which the page has counted no time, the others are still where they should be', () => {
  noteTime('server', START + 60_000);
  vi.setSystemTime(START + 8 * HOUR);
  expect(nowOf('server')).toBe(START + 8 * HOUR + 60_000);
});
