/*
 * Runs the pure fold rules together with the memory that feeds them. That memory belongs to the
 * module and is not cleared between tests, so they use different keys.
 */
import { expect, test } from 'vitest';
import { FOLD_OVERRIDE_LIMIT } from '@/sync/transcript/transcriptLimits';
import { getFoldChoice, getMeasuredHeight, rememberFoldChoice, rememberMeasuredHeight } from './foldMemory';
import { initialFoldState, observeLayout, toggleFold } from './foldRules';

const inputs = { initiallyCollapsed: false, threshold: 360 };

test('content folds once it has grown too tall, and never against the user', () => {
  // Exactly the threshold still fits; one pixel more folds.
  const short = observeLayout(initialFoldState(inputs), 360, 360);
  expect(short).toEqual({ collapsed: false, tooTall: false });
  const tall = observeLayout(short, 360, 361);
  // Shrinking to 10 does not unfold it again.
  expect(observeLayout(tall, 360, 10)).toEqual({ collapsed: true, tooTall: true });
  expect(observeLayout(toggleFold(tall), 360, 900)).toEqual({ collapsed: false, tooTall: true });
});

test('a row that comes back starts as it was left', () => {
  // The smaller height does not replace 500, and the infinite one is ignored.
  for (const height of [500, 100, Number.POSITIVE_INFINITY]) rememberMeasuredHeight('row', height);
  const measuredHeight = getMeasuredHeight('row');
  expect(measuredHeight).toBe(500);
  expect(initialFoldState({ ...inputs, measuredHeight }).collapsed).toBe(true);
  expect(initialFoldState({ ...inputs, measuredHeight, rememberedChoice: false })).toEqual({
    collapsed: false,
    tooTall: true,
  });
});

test('the choice that was written longest ago is dropped first, however recently it was read', () => {
  // Fills the memory to its limit, so that one more key pushes one out. Reading '0' does not renew
  // it, so it goes and '1' stays.
  for (let key = 0; key < FOLD_OVERRIDE_LIMIT; key += 1) rememberFoldChoice(`${key}`, true);
  getFoldChoice('0');
  rememberFoldChoice('new', false);
  expect(['0', '1', 'new'].map(getFoldChoice)).toEqual([undefined, true, false]);
});
