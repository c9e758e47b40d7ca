import { expect, test } from 'vitest';
import { nearestStep, trackEnd } from './sliderSteps';

test.each([
  [0.1 + 0.2, { min: 0, max: 3, step: 0.1 }, 0.3],
  [5, { min: 1, max: 10, step: 3 }, 4],
  [5.6, { min: 1, max: 10, step: 3 }, 7],
  [99, { min: 0, max: 10, step: 4 }, 10],
  [-5, { min: 0, max: 10, step: 4 }, 0],
  [2.34, { min: 0, max: 10, step: 0 }, 2.34],
])('the position of %d within %j is %d', (value, range, position) =>
  expect(nearestStep(value, range)).toBe(position),
);

test.each([
  [{ min: 1, max: 100, step: 10 }, 101],
  [{ min: 0, max: 1.1, step: 0.1 }, 1.1],
  [{ min: 0, max: 2.5, step: 0 }, 2.5],
])('the thumb of %j can reach the maximum, at %d', (range, end) => {
  expect(trackEnd(range)).toBe(end);
  expect(nearestStep(end, range)).toBe(range.max);
});
