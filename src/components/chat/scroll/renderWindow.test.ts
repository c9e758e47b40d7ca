/*
 * Checks how many of the newest rows are rendered after a change, depending on which earlier rows
 * are still there.
 */
import { expect, test } from 'vitest';
import { ALL_ROWS, resolveRenderCount } from './renderWindow';

const rows = (first: number, last: number) => [
  ...Array.from({ length: last - first + 1 }, (_, index) => ({ id: `row${first + index}` })),
  { id: 'live' },
];

// In the last case row51 is at index 50 of 101 rows, so 51 stay and 4 more are added.
test.each([
  ['a first page', rows(1, 50), [{ id: 'live' }], 8],
  ['a short first page', rows(1, 7), [], ALL_ROWS],
  ['another page in place of the rendered one', rows(101, 150), rows(1, 50), 8],
  ['a new message', rows(1, 51), rows(1, 50), ALL_ROWS],
  ['a window that lost its oldest rows', rows(51, 151), rows(1, 150), ALL_ROWS],
  ['an older page, which took the newest rows away', rows(1, 100), rows(51, 150), 55],
])('of %s', (_what, next, drawn, count) => {
  expect(resolveRenderCount(next, drawn)).toBe(count);
});
