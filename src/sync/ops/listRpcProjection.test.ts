/*
 * Runs applyOmit over paths that match and paths that don't, comparing the copy and checking that
 * the input stays unchanged.
 */
import { expect, test } from 'vitest';
import { applyOmit } from './listRpcProjection';

// An index is no step of its own: "rows[0]" is taken whole as a property name, so the list keeps
// its element.
test.each([
  [
    'skills[].instructions',
    { skills: [{ name: 'a', instructions: '…' }, { name: 'b' }] },
    { skills: [{ name: 'a' }, { name: 'b' }] },
  ],
  ['rows[]', { rows: [1, 2], total: 2 }, { rows: [], total: 2 }],
  ['rows[][].x', { rows: [[{ x: 1, y: 1 }]] }, { rows: [[{ y: 1 }]] }],
  ['[].x', [{ x: 1 }], [{}]],
  ['name.first', { name: 'Ada' }, { name: 'Ada' }],
  ['rows[].x', { rows: { x: 1 } }, { rows: { x: 1 } }],
  ['rows.length', { rows: [1] }, { rows: [1] }],
  ['rows[0]', { 'rows[0]': 1, rows: [1] }, { rows: [1] }],
])('%s is left out of a copy', (path, value, expected) => {
  const before = JSON.stringify(value);
  expect(applyOmit(value, [path])).toEqual(expected);
  expect(JSON.stringify(value)).toBe(before);
});
