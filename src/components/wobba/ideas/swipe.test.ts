import { expect, test } from 'vitest';
import { nextSwipe, type Swipe, swipedTo, swipeOpens } from './swipe';

const touch = (wasOpen = false): Swipe => ({ phase: 'undecided', fromX: 200, fromY: 100, wasOpen });

test.each([
  ['a few points', 180, 105, 'undecided'],
  ['far to the left', 176, 111, 'swiping'],
  ['far to the right', 224, 100, 'swiping'],
  ['first up or down', 190, 112, 'given up'],
])('a finger that moves %s', (_, x, y, phase) => {
  expect(nextSwipe(touch(), x, y).phase).toBe(phase);
});

test.each([
  [false, 152, false],
  [false, 151, true],
  [true, 247, true],
  [true, 248, false],
])('a row that was open: %s, and is released at %i, ends with its actions open: %s', (wasOpen, x, opens) => {
  expect(swipeOpens(touch(wasOpen), x)).toBe(opens);
});

test('the row stops at either end', () => {
  expect([20, 150, 300].map((x) => swipedTo(touch(), x, 132))).toEqual([-132, -50, 0]);
  expect(swipedTo(touch(true), 250, 132)).toBe(-82);
});
