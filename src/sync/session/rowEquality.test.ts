/*
 * Compares a small row with altered copies of itself to pin down which differences count as news,
 * in either direction.
 */
import { expect, test } from 'vitest';
import { parseGoalState } from './goalState';
import { sessionRowChanged } from './rowEquality';

/**
 * Builds new objects on each call, so that equal rows are never identical and the comparison has
 * to look into their fields.
 */
const row = () => ({
  id: 's',
  activeAt: 1,
  metadata: { path: '/', tools: ['Read'] },
  goal: parseGoalState({ objective: 'a', status: 'active', createdAt: '', updatedAt: '' }),
});

test.each<[string, object, boolean]>([
  ['nothing', {}, false],
  ['its last sign of life', { activeAt: 2 }, false],
  ['a key without a value', { draft: undefined }, false],
  ['a nested field', { metadata: { path: '/', tools: ['Write'] } }, true],
  ['its goal', { goal: null }, true],
  ['a new key', { draft: 'a' }, true],
])('a row that differs in %s: changed is %s', (_, difference, changed) => {
  expect(sessionRowChanged(row(), { ...row(), ...difference })).toBe(changed);
  // With the rows swapped, an added key exists only in the previous row, which the loop over the
  // next row's keys would miss.
  expect(sessionRowChanged({ ...row(), ...difference }, row())).toBe(changed);
});

test('a row that was not there before is a change', () => {
  expect(sessionRowChanged(undefined, row())).toBe(true);
});
