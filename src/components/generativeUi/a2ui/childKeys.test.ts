import { expect, test } from 'vitest';
import { createItemKeys } from './childKeys';

const milk = { text: 'milk' };
const eggs = { text: 'eggs' };
const [ann, bob] = [{ id: 1 }, { key: 'bob' }];

test.each<[string, unknown[], unknown[], unknown[], (number | 'new')[]]>([
  ['come before others', [milk, eggs], [milk, eggs], [{ text: 'tea' }, milk, eggs], ['new', 0, 1]],
  ['come before one that the user is changing', [milk, eggs], [{ text: 'm' }, eggs], [eggs, milk], [1, 0]],
  ['get another content', [milk, eggs], [milk, eggs], [{ text: 'milk', done: true }, eggs], [0, 1]],
  ['have ids, and are removed', [ann, bob], [ann, bob], [bob], [1]],
  ['have ids, and are replaced', [ann, bob], [ann, bob], [{ id: 2 }, bob], ['new', 1]],
  ['have the same id', [ann, ann], [ann, ann], [ann, ann, ann], [0, 1, 'new']],
  ['are named like the second of others', ['A', 'A 2', 'A'], ['A', 'A 2', 'A'], ['A 2', 'A'], [1, 0]],
])('items that %s are told apart', (_, written, changed, after, expected) => {
  const keysOf = createItemKeys();
  const before = keysOf(written, written);
  expect(keysOf(changed, written)).toEqual(before);
  const keys = keysOf(after, after);
  expect(keys.map((key) => (before.includes(key) ? before.indexOf(key) : 'new'))).toEqual(expected);
  expect(new Set(keys).size).toBe(after.length);
});
