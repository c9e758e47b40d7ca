import { expect, test } from 'vitest';
import { busyStatusWord, sessionBusyWord } from './busyWords';

test('a session keeps its busy word; other languages have one for all', () => {
  expect(sessionBusyWord('en', 'abc')).toBe('incubating…');
  expect(sessionBusyWord('en', '')).toBe('accomplishing…');
  expect(busyStatusWord('en', 86)).toBe('wrangling…');
  expect(busyStatusWord('en', 87)).toBe('accomplishing…');
  expect(sessionBusyWord('de', 'abc')).toBe('working…');
});

test('the hash wraps at 32 bits', () => {
  // The hash of this text is the smallest number of all, whose positive counterpart needs a wider type.
  expect(sessionBusyWord('en', 'polygenelubricants')).toBe(busyStatusWord('en', 2 ** 31));
});
