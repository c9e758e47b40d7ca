import { expect, test } from 'vitest';
import { maxHeightIn, modalCardMaxHeight } from './cardRules';

test.each([
  [undefined, 720],
  [500, 500],
  [900, 720],
  ['50%', 400],
  [' 12.5% ', 100],
  ['95%', 720],
  ['50 %', 720],
  ['auto', 720],
])('with 800 available, a card with a maximum height of %s gets %i', (requested, height) => {
  expect(modalCardMaxHeight(requested, 800)).toBe(height);
});

test('the maximum height is found in nested and in themed styles', () => {
  const themed = Object.defineProperty({}, 'maxHeight', { value: '50%', enumerable: false });
  expect([
    maxHeightIn([{ maxHeight: 1 }, [themed, null]]),
    maxHeightIn([{ width: 1 }]),
    maxHeightIn(null),
  ]).toEqual(['50%', undefined, undefined]);
});
