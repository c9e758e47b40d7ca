import { expect, test } from 'vitest';
import { modalCardMaxHeight } from './cardRules';

test.each([
  [undefined, 720],
  [500, 500],
  [900, 720],
  ['50%', 400],
  [' 12.5% ', 100],
  ['95%', 720],
  ['50 %', 720],
  ['auto', 720],
])('of 800 available, a card that asks for %s may have %i', (requested, height) => {
  expect(modalCardMaxHeight(requested, 800)).toBe(height);
});
