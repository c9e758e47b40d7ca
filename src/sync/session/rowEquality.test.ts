import { expect, test } from 'vitest';
import { parseGoalState } from './goalState';
import { plainDataEqual, sessionRowChanged } from './rowEquality';

const now = new Date(0);

test.each<[unknown, unknown, boolean]>([
  [{ a: 1, b: [1, { c: null }] }, { b: [1, { c: null }], a: 1 }, true],
  [[1, 2], [2, 1], false],
  [[1], [1, undefined], false],
  [{ a: 1 }, { a: 1, b: undefined }, false],
  [{ a: 1, b: undefined }, { a: 1, c: undefined }, false],
  [[], {}, false],
  [{}, null, false],
  [Number.NaN, Number.NaN, false],
  [now, now, true],
  [now, new Date(0), false],
  [new Map(), new Map(), false],
])('%o and %o: equal is %s', (a, b, equal) => {
  expect(plainDataEqual(a, b)).toBe(equal);
  expect(plainDataEqual(b, a)).toBe(equal);
});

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
  expect(sessionRowChanged({ ...row(), ...difference }, row())).toBe(changed);
});

test('a row that was not there before is a change', () => {
  expect(sessionRowChanged(undefined, row())).toBe(true);
});
