import { expect, test } from 'vitest';
import { nearestStep, thumbPosition, trackEnds } from './sliderSteps';

test.each([
  [0.1 + 0.2, { min: 0, max: 3, step: 0.1 }, 0.3],
  [5, { min: 1, max: 10, step: 3 }, 6],
  [1, { min: 1, max: 10, step: 5 }, 1],
  [99, { min: 0, max: 10, step: 4 }, 10],
  [-5, { min: 0, max: 10, step: 4 }, 0],
  [2.34, { min: 0, max: 10, step: 0 }, 2.34],
])('the position of %d within %j is %d', (value, range, position) =>
  expect(nearestStep(value, range)).toBe(position),
);

test.each([
  [
    { min: 1, max: 95, step: 10 },
    { start: 0, end: 100 },
  ],
  [
    { min: 0.3, max: 1.1, step: 0.1 },
    { start: 0.3, end: 1.1 },
  ],
  [
    { min: 0.5, max: 2.5, step: 0 },
    { start: 0.5, end: 2.5 },
  ],
])('the thumb of %j stops at multiples of the step, and reaches both ends', (range, track) => {
  expect(trackEnds(range)).toEqual(track);
  expect([track.start, track.end].map((end) => nearestStep(end, range))).toEqual([range.min, range.max]);
  expect([range.min, range.max].map((end) => thumbPosition(end, range))).toEqual([track.start, track.end]);
});
