import { beforeEach, expect, test, vi } from 'vitest';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { configureMobileCacheScope } from '../cache/cacheScope';
import { noteAccountChange } from '../server/captureAccount';
import { storage } from '../store/storage';
import { AccountStore } from './accountStore.fixture';
import { applyTodoChanges, fetchTodos } from './todoList';
import {
  addTodo,
  deleteTodo,
  refreshTodos,
  reorderTodos,
  toggleTodo,
  updateTodoLinkedSessions,
  updateTodoTitle,
} from './todoOps';

let server = new AccountStore();
vi.mock('../api/apiKv', () => ({
  kvGet: (key: string) => server.kvGet(key),
  kvList: () => server.kvList(),
  kvMutate: (mutations: []) => server.kvMutate(mutations),
}));

const record = (id: string, fields: object = {}) => ({
  id,
  title: id,
  done: false,
  createdAt: 1,
  updatedAt: 1,
  linkedSessions: {},
  laterField: id,
  ...fields,
});

/** The titles in their order, as the user sees them. */
const shown = () => {
  const { todos = new Map(), undoneOrder = [], doneOrder = [] } = storage.getState().todoState ?? {};
  const titles = (ids: readonly string[]) => ids.map((id) => todos.get(id)?.title).join(' ');
  return `${titles(undoneOrder)} | ${titles(doneOrder)}`;
};

const newestId = () => storage.getState().todoState?.undoneOrder.at(-1) ?? '';

/** What a device sees that has just loaded the list. */
async function shownElsewhere() {
  await fetchTodos();
  return shown();
}

beforeEach(async () => {
  defaultKeyValueStore.clearAll();
  server = new AccountStore();
  noteAccountChange();
  for (const id of ['a', 'b', 'c']) server.put(`todo.${id}`, record(id));
  server.put('todo.d', record('d', { done: true, completedAt: 1 }));
  server.put('todo.index', { undoneOrder: ['a', 'b', 'c'], completedOrder: ['d'] });
  await fetchTodos();
  server.requests = [];
});

test.each([
  ['adding', () => addTodo('new'), 'a b c new | d', ['read', 'write 2']],
  ['deleting', () => deleteTodo('b'), 'a c | d', ['read', 'write 2']],
  ['doing', () => toggleTodo('b'), 'a c | b d', ['read', 'read', 'write 2']],
  ['reopening', () => toggleTodo('d'), 'a b c d | ', ['read', 'read', 'write 2']],
  ['moving', () => reorderTodos('a', 1, 'undone'), 'b a c | d', ['read', 'write 1']],
  ['moving behind the end', () => reorderTodos('a', 9, 'undone'), 'b c a | d', ['read', 'write 1']],
  ['moving to the other group', () => reorderTodos('a', 1, 'done'), 'b c | d a', ['read', 'read', 'write 2']],
  ['renaming', () => updateTodoTitle('b', 'new'), 'a new c | d', ['read', 'write 1']],
  ['renaming to the same', () => updateTodoTitle('b', 'b'), 'a b c | d', ['read']],
  ['renaming what is not there', () => updateTodoTitle('constructor', 'new'), 'a b c | d', []],
])('%s shows at once, and everywhere after a few requests', async (_, act, expected, requests) => {
  const end = act();
  await Promise.resolve();
  expect(shown()).toBe(expected);
  await end;
  expect(shown()).toBe(expected);
  expect(server.requests).toEqual(requests);
  expect(await shownElsewhere()).toBe(expected);
});

test('a done todo carries its time until it is opened again, and fields of newer apps stay', async () => {
  await toggleTodo('a');
  expect(server.value('todo.a')).toMatchObject({
    done: true,
    completedAt: expect.any(Number),
    laterField: 'a',
  });
  await toggleTodo('a');
  expect(server.value('todo.a')).not.toHaveProperty('completedAt');
});

test('what another device adds while a write is under way stays in the list', async () => {
  server.next.answer = () => {
    const added = [
      server.put('todo.milk', record('milk')),
      server.put('todo.index', { undoneOrder: ['milk', 'a', 'c'], completedOrder: ['b', 'd'] }),
    ];
    applyTodoChanges(added);
  };
  await toggleTodo('b');
  expect(shown()).toBe('milk a c | b d');
  await deleteTodo('milk');
  expect(await shownElsewhere()).toBe('a c | b d');
});

test.each([
  ['adds', () => addTodo('new'), 'milk a b c new | d'],
  ['moves', () => reorderTodos('c', 0, 'undone'), 'c milk a b | d'],
  ['deletes', () => deleteTodo('a'), 'milk b c | d'],
])('both changes last when one device %s a todo while another writes', async (_, act, expected) => {
  server.next.write = () => {
    server.put('todo.milk', record('milk'));
    server.put('todo.index', { undoneOrder: ['milk', 'a', 'b', 'c'], completedOrder: ['d'] });
  };
  await act();
  expect(await shownElsewhere()).toBe(expected);
});

test('a change keeps what another device has written in the same todo before this one received it', async () => {
  server.put('todo.a', record('a', { title: 'Renamed' }));
  const links = { s: { title: 'Garden', linkedAt: 1 } };
  await updateTodoLinkedSessions('a', links);
  expect(server.value('todo.a')).toMatchObject({ title: 'Renamed', linkedSessions: links });
  expect(shown()).toBe('Renamed b c | d');
});

test("a todo is deleted after this device's own changes, but not over a change of another device", async () => {
  await Promise.all([updateTodoTitle('a', 'Renamed'), deleteTodo('a')]);
  expect(await shownElsewhere()).toBe('b c | d');

  server.put('todo.b', record('b', { title: 'Important' }));
  await deleteTodo('b');
  expect(shown()).toBe('Important c | d');
});

test('changes that wait to be written are shown', async () => {
  const seen: string[] = [];
  const unsubscribe = storage.subscribe(() => seen.push(shown()));
  await Promise.all([addTodo('one'), addTodo('two'), toggleTodo('a')]);
  unsubscribe();
  expect(new Set(seen.slice(2))).toEqual(new Set(['b c one two | a d']));
  expect(await shownElsewhere()).toBe('b c one two | a d');
});

test('a list that was read before a write does not undo it', async () => {
  server.next.read = () => addTodo('new');
  await fetchTodos();
  expect(shown()).toBe('a b c new | d');
});

test('what is changed without a network is written in its order once there is one, before the list is loaded', async () => {
  const fail = () => Promise.reject(new TypeError('Failed to fetch'));
  server.next.get = fail;
  await addTodo('offline');
  server.next.get = fail;
  await toggleTodo('a');
  server.put('todo.index', { undoneOrder: ['c', 'b', 'a'], completedOrder: ['d'] });
  expect(shown()).toBe('b c offline | a d');
  await refreshTodos();
  expect(shown()).toBe('c b offline | a d');
  expect(await shownElsewhere()).toBe('c b offline | a d');
});

test.each([
  ['read', 'get', 'Failed to get KV value: 503'],
  ['write', 'write', 'Failed to fetch'],
  ['answer', 'answer', 'Failed to fetch'],
  ['write that needs a new sign-in', 'write', 'Failed to mutate KV values: 401'],
] as const)(
  'after a lost %s, a change is written with the next load, in its order',
  async (_, step, failure) => {
    server.next[step] = () => Promise.reject(new Error(failure));
    await Promise.all([updateTodoTitle('a', 'Renamed'), updateTodoTitle('a', 'Renamed twice')]);
    expect(shown()).toBe('Renamed twice b c | d');
    await refreshTodos();
    expect(await shownElsewhere()).toBe('Renamed twice b c | d');
  },
);

test('a change that the server rejects stays until the list is loaded, and the list stays when that fails', async () => {
  const fail = () => Promise.reject(new Error('Failed to mutate KV values: 400'));
  server.next = { write: fail, read: fail };
  await updateTodoTitle('a', 'Renamed');
  await fetchTodos();
  expect(shown()).toBe('Renamed b c | d');
  expect(await shownElsewhere()).toBe('a b c | d');
});

test('what was changed without a network is written once when the app runs again, for the same account', async () => {
  const startAs = async (userId: string) => {
    // Empties the memory as well.
    configureMobileCacheScope('https://one.example', userId);
    server.requests = [];
    await refreshTodos();
  };
  await startAs('ann');
  const offline = () => Promise.reject(new TypeError('Failed to fetch'));
  for (const act of [() => addTodo('new'), () => toggleTodo('d'), () => deleteTodo('a')]) {
    server.next.get = offline;
    await act();
  }
  await startAs('bob');
  expect([server.requests, shown()]).toEqual([['list'], 'a b c | d']);
  await startAs('ann');
  expect(server.value('todo.d')).not.toHaveProperty('completedAt');
  expect(await shownElsewhere()).toBe('b c new d | ');
  await startAs('bob');
  await startAs('ann');
  expect(server.requests).toEqual(['list']);
});

test('a new todo whose answer got lost is sent again, and is there once', async () => {
  const fail = () => Promise.reject(new Error('503'));
  server.next.write = fail;
  await addTodo('never arrived');
  await refreshTodos();
  server.next.answer = fail;
  await addTodo('arrived');
  await refreshTodos();
  expect(shown()).toBe('a b c never arrived arrived | d');
  expect(await shownElsewhere()).toBe('a b c never arrived arrived | d');
});

test('a new todo that is deleted before the server could take it stays deleted', async () => {
  server.next.write = () => Promise.reject(new Error('Failed to mutate KV values: 503'));
  await Promise.all([addTodo('never mind'), Promise.resolve().then(() => deleteTodo(newestId()))]);
  expect(shown()).toBe('a b c | d');
  await refreshTodos();
  expect(await shownElsewhere()).toBe('a b c | d');
});

test('nothing of one account is written into another', async () => {
  server.next.write = noteAccountChange;
  const first = toggleTodo('a');
  const second = addTodo('Secret');
  await Promise.all([first, second]);
  expect(server.requests).toEqual(['read', 'read', 'write 2']);
  server = new AccountStore();
  await updateTodoTitle('b', 'Mine');
  expect(server.requests).toEqual([]);
  expect(await shownElsewhere()).toBe(' | ');
});
