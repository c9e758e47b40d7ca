import { expect, test } from 'vitest';
import { plainDataEqual } from './plainDataEqual';

/**
 * Shared by both sides of one case: a date isn't a plain object, so it equals itself but not
 * another date of the same time.
 */
const now = new Date(0);

test.each<[unknown, unknown, boolean]>([
  [{ a: 1, b: [1, { c: null }] }, { b: [1, { c: null }], a: 1 }, true],
  [[1, 2], [2, 1], false],
  [[1], [1, undefined], false],
  [{ a: 1 }, { a: 1, b: undefined }, false],
  [{ a: 1, b: undefined }, { a: 1, c: undefined }, false],
  [[], {}, false],
  [{}, null, false],
  [Number.NaN, Number.NaN, false],
  [now, now, true],
  [now, new Date(0), false],
  [new Map(), new Map(), false],
])('%o and %o: equal is %s', (a, b, equal) => {
  expect(plainDataEqual(a, b)).toBe(equal);
  // Both orders count, since a surplus key is found by a different check on each side.
  expect(plainDataEqual(b, a)).toBe(equal);
});
