import { expect, test } from 'vitest';
import { foldTodoChanges, NO_TODOS, withMatchingOrders } from './todoRecords';

/**
 * The schema doesn't name laterField, so toEqual with this record also proves that unknown fields
 * survive.
 */
const record = (id: string, done = false) => ({
  id,
  title: id,
  done,
  createdAt: 1,
  updatedAt: 1,
  linkedSessions: {},
  laterField: true,
});
const entry = (key: string, value: unknown, version = 1) => ({
  key: `todo.${key}`,
  value: value === null ? null : JSON.stringify(value),
  version,
});

test('the list is read in its order, whatever its index has missed', () => {
  const stored = foldTodoChanges(NO_TODOS, [
    entry('index', { undoneOrder: ['gone', 'b', 'a'] }),
    entry('a', record('a')),
    entry('b', record('b')),
    entry('constructor', record('constructor')),
    entry('done', record('done', true)),
    { key: 'todo.broken', value: '{', version: 4 },
  ]);
  const list = withMatchingOrders(stored);
  expect(list).toMatchObject({ undoneOrder: ['b', 'a', 'constructor'], doneOrder: ['done'] });
  expect(list.todos.get('a')).toEqual(record('a'));
  expect(list.todos.has('broken')).toBe(false);
  expect(list.versions.get('todo.broken')).toBe(4);
});

test('a value that another app writes differently costs neither the todo nor its place', () => {
  const list = foldTodoChanges(NO_TODOS, [
    entry('index', { undoneOrder: ['b', null, 'a'] }),
    entry('a', { title: 'a', createdAt: 'today', completedAt: null }),
    entry('b', { ...record('b'), id: 'other' }),
  ]);
  expect(list.undoneOrder).toEqual(['b', 'a']);
  expect(list.todos.get('a')).toMatchObject({ id: 'a', title: 'a', done: false, linkedSessions: {} });
  expect(list.todos.get('b')).toEqual(record('b'));
});

test('changes join the list unless it has newer ones', () => {
  const current = foldTodoChanges(NO_TODOS, [
    entry('index', { undoneOrder: ['a', 'b'] }),
    entry('a', record('a')),
    entry('b', record('b'), 3),
  ]);
  // The deletion of a at version 2 is remembered, so version 1 can't bring it back; b stays at 3
  // against 2.
  const next = withMatchingOrders(
    foldTodoChanges(current, [
      entry('a', null, 2),
      entry('a', record('a'), 1),
      entry('b', record('b', true), 2),
      entry('c', record('c')),
    ]),
  );
  expect([...next.todos.values()]).toEqual([record('b'), record('c')]);
  expect(next.undoneOrder).toEqual(['b', 'c']);
  expect(current.todos.size).toBe(2);
});
