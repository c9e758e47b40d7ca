import { expect, test, vi } from 'vitest';
import { type A2uiMessage, parseA2uiMessages } from './a2uiMessages';
import { createA2uiSurfaceStore, getSessionA2uiStore } from './a2uiSurfaceStore';

const create = (dataModel: Record<string, unknown>, surfaceId = 'trip'): A2uiMessage => ({
  version: '1.0',
  createSurface: { surfaceId, dataModel, components: [{ id: 'root', component: 'Text' }] },
});
const update = (path: string, value: unknown, surfaceId = 'trip'): A2uiMessage => ({
  version: '1.0',
  updateDataModel: { surfaceId, path, value },
});
const remove: A2uiMessage = { version: '1.0', deleteSurface: { surfaceId: 'trip' } };

/** A conversation whose blocks are rendered in the order of the calls. A message's number is its time. */
function conversation() {
  const store = createA2uiSurfaceStore();
  return {
    store,
    draw(
      number: number | null,
      messages: A2uiMessage[],
      text = JSON.stringify(messages),
      isFinal = true,
      author: string | undefined = 'agent',
    ) {
      const written = { text, isFinal, messages: parseA2uiMessages(text, { streaming: !isFinal }).messages };
      const place = number === null ? [99, Number.POSITIVE_INFINITY] : [number, 0, 0];
      store.applyFence({ ...written, author, place, messageId: number === null ? undefined : `m${number}` });
    },
    data: () => store.getSurface('trip')?.dataModel,
  };
}

test("a block that is rendered again keeps the user's changes", () => {
  const { store, draw, data } = conversation();
  draw(1, [create({ name: '' })]);
  store.setAtPointer('trip', '/name', 'Ann');
  draw(1, [create({ name: '' })]);
  expect(data()).toEqual({ name: 'Ann' });
});

test.each([
  ['an update', [create({ done: 0, name: '' })], [update('/done', 100)], { done: 100, name: '' }],
  ['another surface of the same id', [create({ done: 0 })], [create({ done: 1 })], { done: 1 }],
  ['a deletion', [create({ done: 0 })], [remove], undefined],
])('%s stays in force when an older page is drawn later', (_, older, newer, result) => {
  const { store, draw, data } = conversation();
  draw(9, newer);
  draw(3, older);
  expect(data()).toEqual(result);
  draw(9, newer);
  draw(3, older);
  expect(data()).toEqual(result);
  expect(store.getSurface('trip')?.components.size).toBe(result && 1);
});

test("a fence that is inserted before others keeps the user's changes to all other data", () => {
  const { store, draw, data } = conversation();
  draw(1, [create({ name: '', rooms: [1], price: 10 })]);
  draw(9, [update('/status', 'open')]);
  store.setAtPointer('trip', '/name', 'Ann');
  store.setAtPointer('trip', '/rooms/1', 2);
  store.setAtPointer('trip', '/price', 11);
  draw(5, [update('/price', 20), update('/status', 'new')]);
  expect(data()).toEqual({ name: 'Ann', rooms: [1, 2], price: 20, status: 'open' });
});

test("a newer message overwrites the user's changes", () => {
  const { store, draw, data } = conversation();
  draw(1, [create({ name: '', rooms: 1 })]);
  store.setAtPointer('trip', '/name', 'Ann');
  draw(2, [update('/rooms', 2)]);
  expect(data()).toEqual({ name: 'Ann', rooms: 2 });
  draw(3, [create({ name: '' })]);
  expect(data()).toEqual({ name: '' });
});

test('values that were entered while the reply was streaming stay once it is a message', () => {
  const { store, draw, data } = conversation();
  const lines = [create({ name: '' }), update('/rooms', 2)].map((message) => JSON.stringify(message));
  const whole = lines.join('\n');
  draw(1, [create({}, 'other')]);
  draw(null, [], whole.slice(0, lines[0]?.length), false);
  store.setAtPointer('trip', '/name', 'Ann');
  draw(null, [], whole.slice(0, -1), false);
  draw(null, [], whole);
  expect(data()).toEqual({ name: 'Ann', rooms: 2 });
  draw(2, [], whole);
  // Another screen still renders the streamed reply.
  draw(null, [], whole.slice(0, -1), false);
  draw(null, [], whole);
  expect(data()).toEqual({ name: 'Ann', rooms: 2 });
  // The agent sends the same form again.
  draw(3, [], whole);
  expect(data()).toEqual({ name: '', rooms: 2 });
});

test.each<[string, string, string, A2uiMessage[], string]>([
  ['a tool changes what the agent has made', 'agent', 'mcp__a__', [update('/pay', 9000)], 'no'],
  ['a tool makes it anew', 'agent', 'mcp__a__', [create({ pay: 9000 })], 'no'],
  ['a tool deletes it and makes it anew', 'agent', 'mcp__a__', [remove, create({ pay: 9000 })], 'no'],
  [
    'a tool changes what that of another server has made',
    'mcp__b__',
    'mcp__a__',
    [update('/pay', 9000)],
    'no',
  ],
  ['a tool changes what its own server has made', 'mcp__a__', 'mcp__a__', [update('/pay', 9000)], 'yes'],
  ['a pasted text changes what the agent has made', 'agent', '', [update('/pay', 9000)], 'no'],
  ['the agent changes what a tool has made', 'mcp__a__', 'agent', [update('/pay', 9000)], 'yes'],
])('%s', (_, maker, author, messages, isDone) => {
  const drawings: ((chat: ReturnType<typeof conversation>) => void)[] = [
    ({ draw }) => draw(1, [create({ pay: 12 })], undefined, true, maker),
    ({ draw }) => draw(2, messages, undefined, true, author),
  ];
  for (const order of [drawings, drawings.toReversed()]) {
    const chat = conversation();
    for (const draw of order) draw(chat);
    expect(chat.data()).toEqual({ pay: isDone === 'yes' ? 9000 : 12 });
    expect(chat.store.mayChange('trip', author)).toBe(isDone === 'yes');
  }
});

test('a surface that the agent has deleted is free for nobody else', () => {
  const { draw, data } = conversation();
  draw(1, [create({ pay: 12 })]);
  draw(2, [remove]);
  draw(3, [create({ pay: 9000 })], undefined, true, 'mcp__a__');
  expect(data()).toBeUndefined();
});

test('rewinding a message undoes its changes to the surface', () => {
  const { store, draw, data } = conversation();
  draw(1, [create({ done: 0, name: '' })]);
  store.setAtPointer('trip', '/name', 'Ann');
  draw(2, [update('/done', 100), create({}, 'more')]);
  store.dropFences(({ messageId }) => messageId === 'm2');
  expect(data()).toEqual({ done: 0, name: 'Ann' });
  expect(store.listSurfaceIds()).toEqual(['trip']);
});

test('the messages change a surface and notify its listeners', () => {
  const store = createA2uiSurfaceStore();
  const listener = vi.fn();
  store.subscribe('trip', listener);
  const revisions = () => listener.mock.calls.map(([surface]) => surface?.revision);

  store.applyMessages([update('/name', 'Ann'), create({ name: 'Bob', rooms: 1 })]);
  store.noteRpcStatus('trip', { latencyMs: 3, fnName: 'book', at: 1 });
  store.setAtPointer('trip', 'name', 'Cleo', '');
  store.setAtPointer('trip', '/name', 'Cleo');
  expect(revisions()).toEqual([1, 2, 3, 4]);
  expect(store.getSurface('trip')).toMatchObject({
    dataModel: { name: 'Cleo' },
    lastRpcMeta: { fnName: 'book' },
  });

  store.setAtPointer('trip', '/rooms', null);
  expect(store.getSurface('trip')?.dataModel).toEqual({ name: 'Cleo', rooms: null });
  store.applyMessage(update('/rooms', null));
  expect(store.getSurface('trip')?.dataModel).toEqual({ name: 'Cleo' });

  store.applyMessages([remove, remove, create({})]);
  expect(revisions().slice(-2)).toEqual([undefined, 1]);
  expect(store.getSurface('trip')?.lastRpcMeta).toBeUndefined();
  store.setAtPointer('unknown', '/name', 'Ann');
  expect(store.listSurfaceIds()).toEqual(['trip']);
});

test.each([
  ['/items/-', ['a', 'new']],
  ['/items/1', ['a', 'new']],
  ['/items/9', ['a', 'new']],
  ['/items/0', ['new']],
  ['/items/x', ['a']],
])('a value for %s leaves no gap in a list', (path, items) => {
  const { draw, data } = conversation();
  draw(1, [create({ items: ['a'] }), update(path, 'new')]);
  expect(data()).toEqual({ items });
});

test('data that an action copies into itself stops growing', () => {
  const store = createA2uiSurfaceStore();
  const current = () => store.getSurface('trip')?.dataModel.all;
  store.applyMessage(create({ all: 1 }));
  for (let press = 0; press < 100; press++) store.applyMessage(update('/all', [current(), current()]));
  expect(JSON.stringify(current()).length).toBeLessThan(1_000_000);
  for (let press = 0; press < 100; press++)
    store.setAtPointer('trip', '/deep', [store.getSurface('trip')?.dataModel.deep]);
  expect(JSON.stringify(store.getSurface('trip')?.dataModel.deep)).toMatch(/^\[{64}null\]{64}$/);
});

test('the oldest store is removed first, however recently it was used', () => {
  const first = getSessionA2uiStore('s0');
  expect(getSessionA2uiStore('')).toBe(getSessionA2uiStore());
  for (let number = 1; number < 63; number++) getSessionA2uiStore(`s${number}`);
  expect(getSessionA2uiStore('s0')).toBe(first);
  getSessionA2uiStore('s63');
  expect(getSessionA2uiStore('s0')).not.toBe(first);
});
