/*
 * Runs `trimResult` on one shared sample, with a table of paths and row filters, and checks both
 * the trimmed copy and that the sample itself stays as it was.
 */
import { expect, test } from 'vitest';
import { type Trim, trimResult } from './trimResult';

const RESULT = {
  skills: [{ name: 'a', instructions: 'long' }, { name: 'b' }],
  groups: [[{ id: 1, big: 1 }], [{ id: 2, big: 2 }]],
  text: 'plain',
};

test.each<[string, Trim, object]>([
  ['a field of every row', { omit: ['skills[].instructions'] }, { skills: [{ name: 'a' }, { name: 'b' }] }],
  ['rows of lists in a list', { omit: ['groups[][].big'] }, { groups: [[{ id: 1 }], [{ id: 2 }]] }],
  ['every row', { omit: ['skills[]'] }, { skills: [] }],
  ['paths that lead nowhere', { omit: ['text.length', 'none.at.all', 'skills.name', 'text[]'] }, {}],
  [
    'rows by a field that is left out itself',
    { omit: ['skills[].name'], where: { path: 'skills', key: 'name', values: ['b'] } },
    { skills: [{}] },
  ],
])('leaves out %s', (_, trim, changed) => {
  const before = structuredClone(RESULT);
  // Each case lists only the fields that change; the others must equal `RESULT`, so an empty
  // object means nothing was removed.
  expect(trimResult(RESULT, trim)).toEqual({ ...RESULT, ...changed });
  expect(RESULT).toEqual(before);
});
