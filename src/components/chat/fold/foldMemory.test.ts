import { expect, test } from 'vitest';
import { FOLD_OVERRIDE_LIMIT } from '@/sync/transcript/transcriptLimits';
import { getFoldChoice, getMeasuredHeight, rememberFoldChoice, rememberMeasuredHeight } from './foldMemory';
import { initialFoldState, observeLayout, toggleFold } from './foldRules';

const inputs = { initiallyCollapsed: false, threshold: 360 };

test('content folds once it has grown too tall, and never against the user', () => {
  const short = observeLayout(initialFoldState(inputs), inputs, 360);
  expect(short).toEqual({ collapsed: false, tooTall: false });
  const tall = observeLayout(short, inputs, 361);
  expect(observeLayout(tall, inputs, 10)).toEqual({ collapsed: true, tooTall: true });
  expect(observeLayout(toggleFold(tall), inputs, 900)).toEqual({ collapsed: false, tooTall: true });
});

test('what folded by itself unfolds at a width at which it fits', () => {
  const tall = observeLayout(initialFoldState(inputs), inputs, 900);
  expect(observeLayout(tall, inputs, 42, true)).toEqual({ collapsed: false, tooTall: false });
  expect(observeLayout(tall, inputs, 500, true)).toBe(tall);
  expect(observeLayout(tall, { ...inputs, rememberedChoice: true }, 42, true)).toBe(tall);
});

test('a row that comes back starts as it was left', () => {
  for (const height of [500, 100, Number.POSITIVE_INFINITY]) {
    expect(rememberMeasuredHeight('row', { width: 200, height })).toBe(false);
  }
  const measuredHeight = getMeasuredHeight('row');
  expect(measuredHeight).toBe(500);
  expect(initialFoldState({ ...inputs, measuredHeight }).collapsed).toBe(true);
  expect(initialFoldState({ ...inputs, measuredHeight, rememberedChoice: false })).toEqual({
    collapsed: false,
    tooTall: true,
  });
  expect(rememberMeasuredHeight('row', { width: 300, height: 42 })).toBe(true);
  expect(getMeasuredHeight('row')).toBe(42);
});

test('the choice that was written longest ago is dropped first, however recently it was read', () => {
  for (let key = 0; key < FOLD_OVERRIDE_LIMIT; key += 1) rememberFoldChoice(`${key}`, true);
  getFoldChoice('0');
  rememberFoldChoice('new', false);
  expect(['0', '1', 'new'].map(getFoldChoice)).toEqual([undefined, true, false]);
});
