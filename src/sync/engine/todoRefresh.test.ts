import { expect, test } from 'vitest';
import { foldTodoChanges, readTodos } from './todoRefresh';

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
  value: JSON.stringify(value),
  version,
});

test('the list is read in its order, whatever its index has missed', () => {
  const list = readTodos([
    entry('index', { undoneOrder: ['gone', 'b', 'a'] }),
    entry('a', record('a')),
    entry('b', record('b')),
    entry('new', record('new')),
    entry('done', record('done', true)),
    { key: 'todo.broken', value: '{', version: 4 },
  ]);
  expect(list).toMatchObject({ undoneOrder: ['b', 'a', 'new'], doneOrder: ['done'] });
  expect(Object.keys(list.todos)).toEqual(['a', 'b', 'new', 'done']);
  expect(list.todos.a).toEqual(record('a'));
  expect(list.versions['todo.broken']).toBe(4);
});

test('changes from other devices join the list', () => {
  const held = readTodos([
    entry('index', { undoneOrder: ['a', 'b'] }),
    entry('a', record('a')),
    entry('b', record('b')),
  ]);
  const next = foldTodoChanges(held, [
    { key: 'todo.a', value: null, version: 2 },
    entry('b', record('b', true), 3),
    { key: 'todo.index', value: null, version: 4 },
  ]);
  expect(next).toEqual({
    todos: { b: record('b', true) },
    undoneOrder: ['b'],
    doneOrder: [],
    versions: { 'todo.index': 4, 'todo.a': 2, 'todo.b': 3 },
  });
  expect(held.undoneOrder).toEqual(['a', 'b']);
});
