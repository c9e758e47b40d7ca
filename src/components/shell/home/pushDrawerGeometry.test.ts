import { expect, test } from 'vitest';
import {
  pushDrawerDragFrom,
  pushDrawerSettle,
  pushDrawerShouldClaim,
  pushDrawerWidth,
} from './pushDrawerGeometry';

test('the drawer always leaves a strip of the page visible', () => {
  expect([390, 1000, 60, 40, 0, Number.NaN].map(pushDrawerWidth)).toEqual([320, 340, 4, 0, 0, 0]);
});

test.each([
  ['closed', 20, 8, 0, true],
  ['closed', 21, 8, 0, false],
  ['closed', 10, 7, 0, false],
  ['closed', 10, 12, -10, false],
  ['closed', 10, 13, -10, true],
  ['closed', 10, -9, 0, false],
  ['open', 300, -8, 0, true],
  ['open', 10, 50, 0, false],
])('%s, a swipe from %d by %d and %d belongs to the drawer: %s', (state, from, dx, dy, claimed) => {
  expect(pushDrawerShouldClaim(state === 'open', { dx, dy, moveX: from + dx })).toBe(claimed);
});

test.each([
  [0, 49, 0, false],
  [0, 50, 0, true],
  [0, 1, 0.3, true],
  [1, -1, -0.3, false],
  [0.4, 10, -0.29, true],
])(
  'a drawer dragged from %d by %d%% and released at speed %d ends up open: %s',
  (start, dx, velocity, open) => {
    expect(pushDrawerSettle(pushDrawerDragFrom(start, dx, 100), velocity)).toBe(open);
  },
);

test('a drag stops at both ends, and has no effect on a drawer without a width', () => {
  expect([
    pushDrawerDragFrom(1, 50, 100),
    pushDrawerDragFrom(0, -50, 100),
    pushDrawerDragFrom(0.4, 50, 0),
  ]).toEqual([1, 0, 0.4]);
});
