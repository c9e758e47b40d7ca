import { expect, test } from 'vitest';
import { formatElapsed, parseBudgetInput } from './goalRules';

test.each([
  ['1,000,000', 1_000_000],
  ['25 000', 25_000],
  ['1e5', 100_000],
  ['2.5', 3],
  [' ', null],
  ['0.4', undefined],
  ['-5', undefined],
  ['Infinity', undefined],
  ['abc', undefined],
  [',', undefined],
  [null, undefined],
])('the budget %j is read as %j', (text, budget) => {
  expect(parseBudgetInput(text)).toBe(budget);
});

test('the time since a goal was set shows in its largest unit', () => {
  const elapsed = (seconds: number) =>
    formatElapsed('2026-01-01T00:00:00Z', Date.UTC(2026, 0, 1, 0, 0, seconds));
  expect([-5, 59, 60, 3599, 3600, 180_000].map(elapsed)).toEqual(['0s', '59s', '1m', '59m', '1h', '50h']);
  expect(formatElapsed('soon', 0)).toBe('0s');
});
