// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { usePolledLoad } from '@/hooks/usePolledLoad';
import { announceMachineReturns, announceServerReturn } from '@/sync/machines/machineReturns';
import { drawHook } from '@/utils/drawHook.fixture';
import type { LoadRequest } from './keyedLoader';
import { manualCalls } from './manualCalls.fixture';
import { allOf, useKeyedLoad } from './useKeyedLoad';

vi.mock('expo-router', () => ({ useIsFocused: () => true }));
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

function open(first: string | null = 'a') {
  const loads = manualCalls<[string, LoadRequest], unknown>();
  const withKey = (key: string | null) => () => ({
    key,
    ...usePolledLoad(key, loads.call, { intervalMs: 100_000 }),
  });
  const page = drawHook(withKey(first), { memoised: true });
  const render = (key: string) => page.draw(withKey(key));
  const reload = (options?: { force: boolean }) => act(() => void page.now().reload(options));
  const loadedKeys = () => loads.calls.map(({ args: [key, { force }] }) => (force ? `${key}!` : key));
  return { ...page, ...loads, render, reload, loadedKeys };
}

test("no render shows another key's data or failure, and nothing of the old key reaches the new one", async () => {
  const page = open();
  await page.answer(0, 'of a');
  page.reload();
  await page.fail(1, new Error('a failed'));
  page.reload();
  const old = page.now();

  page.render('b');
  await page.answer(2, 'late of a');
  await act(async () => {
    old.update(() => 'changed for a');
    await old.reload();
  });
  for (const shown of page.results.filter(({ key }) => key === 'b')) {
    expect(shown).toMatchObject({ data: undefined, error: null, loading: true, loadedOnce: false });
  }
  expect(page.loadedKeys()).toEqual(['a', 'a!', 'a!', 'b']);
  expect(page.calls[2]?.args[1].signal.aborted).toBe(true);
});

test('an action that ends after its key went and came back still changes and reloads the data', async () => {
  const page = open();
  await page.answer(0, ['kept', 'deleted']);
  const atPress = page.now();
  page.render('b');
  page.render('a');
  expect(page.now().data).toBeUndefined();
  await page.answer(2, ['kept', 'deleted']);
  act(() => {
    atPress.update(() => ['kept']);
    void atPress.reload();
  });
  expect([page.now().data, page.loadedKeys()]).toEqual([['kept'], ['a', 'b', 'a', 'a!']]);
});

test.each([null, ''])('nothing loads for the key %j', async (key) => {
  const page = open(key);
  await page.now().reload();
  await wait(100_000);
  expect([page.loadedKeys(), page.now().loading]).toEqual([[], false]);
});

test.each([
  [1, 2],
  [2, 1],
])(
  'of two reloads only the later counts, and both wait for it (answers in the order %i, %i)',
  async (...order) => {
    const page = open();
    await page.answer(0, 0);
    const ended = vi.fn();
    act(() => void page.now().reload().then(ended));
    page.reload({ force: false });
    await page.answer(order[0], order[0]);
    expect([page.now().loading, ended.mock.calls.length]).toEqual(order[0] === 1 ? [true, 0] : [false, 1]);
    await page.answer(order[1], order[1]);
    expect([page.now().data, ended.mock.calls.length]).toEqual([2, 1]);
    expect(page.loadedKeys()).toEqual(['a', 'a!', 'a!']);
  },
);

type Page = ReturnType<typeof open>;
test.each([
  ['a rejection', (page: Page) => page.fail(1, 'lost'), 'lost'],
  ['a rejection without a reason', (page: Page) => page.fail(1, undefined), 'Unknown error'],
  ['a refusal', (page: Page) => page.answer(1, { success: false, error: 'no' }), 'no'],
  ['the deadline', () => wait(45_000), 'load timed out after 45000ms'],
])('after %s the data stays, and the next success clears the failure', async (_how, fail, text) => {
  const page = open();
  await page.answer(0, 'first');
  page.reload();
  await fail(page);
  await page.answer(1, 'too late');
  expect(page.now()).toMatchObject({ data: 'first', error: { message: text }, loading: false });
  page.reload();
  await page.answer(2, 'second');
  expect(page.now()).toMatchObject({ data: 'second', error: null });
});

test('an answer that was requested before a local change does not undo it', async () => {
  const page = open();
  await page.answer(0, ['kept', 'deleted']);
  page.reload({ force: false });
  act(() => page.now().update(() => ['kept']));
  await page.answer(1, ['kept', 'deleted']);
  expect([page.now().data, page.loadedKeys()]).toEqual([['kept'], ['a', 'a', 'a']]);
});

test('a reload that is awaited ends with its screen', async () => {
  const page = open();
  const reloaded = page.now().reload();
  page.unmount();
  await expect(reloaded).resolves.toBeUndefined();
});

test('a poll follows the key, and leaves a slow load alone', async () => {
  const page = open();
  page.render('b');
  await page.answer(1, 'of b');
  await wait(100_000);
  await page.answer(2, 'of b');
  await wait(90_000);
  page.reload();
  await wait(10_000);
  expect(page.loadedKeys()).toEqual(['a', 'b', 'b', 'b!']);
});

test('a list is compared by value, and a reload calls the latest function', async () => {
  const answering = (text: string) => () =>
    useKeyedLoad(['a', 1], async () => text, { initialData: 'initial' });
  const page = drawHook(answering('first'), { memoised: true });
  expect(page.now()).toMatchObject({ data: 'initial', loadedOnce: false });
  page.draw(answering('second'));
  await wait(0);
  expect(page.now().data).toBe('first');
  await act(() => page.now().reload());
  expect(page.now().data).toBe('second');
});

test.each([
  ['a failed load runs again', async (page: Page) => page.fail(0, 'offline'), ['a', 'a']],
  ['what was read before is read anew', async (page: Page) => page.answer(0, 'old'), ['a', 'a']],
  ['a load under way is left alone', async () => {}, ['a']],
])('when the machine that the key names is back, %s', async (_what, before, expected) => {
  const page = open();
  await before(page);
  act(() => {
    announceMachineReturns(new Set(['a']), []);
    announceMachineReturns(new Set(['another']), []);
  });
  expect(page.loadedKeys()).toEqual(expected);
});

test('the first news of a machine has only a failed load run again', async () => {
  const page = open();
  const learn = () => act(() => announceMachineReturns(new Set(['a']), [], true));
  await page.fail(0, 'offline');
  learn();
  await page.answer(1, 'read');
  learn();
  expect(page.loadedKeys()).toEqual(['a', 'a']);
});

test('a failed load that no machine answers runs again when the server is back', async () => {
  const page = open();
  await page.fail(0, 'offline');
  act(announceServerReturn);
  await page.answer(1, 'read');
  act(announceServerReturn);
  expect([page.loadedKeys(), page.now().data]).toEqual([['a', 'a'], 'read']);
});

test('a load that was under way at the return, and then fails, runs once more', async () => {
  const page = open();
  act(() => announceMachineReturns(new Set(['a']), []));
  await page.fail(0, 'disconnected');
  expect([page.loadedKeys(), page.now().error, page.now().loading]).toEqual([['a', 'a'], null, true]);
  await page.fail(1, 'offline');
  expect([page.loadedKeys(), page.now().error?.message]).toEqual([['a', 'a'], 'offline']);
});

test('while a part of the key changes, the data stays until the new answer has come', async () => {
  const folders = manualCalls<[readonly [string, string]], string>();
  const inFolder = (machine: string, folder: string | null) => () =>
    useKeyedLoad(allOf(machine, folder), folders.call, { keepDataWithin: machine });
  const page = drawHook(inFolder('desk', 'plums'), { memoised: true });
  await folders.answer(0, 'plums of desk');
  page.draw(inFolder('desk', 'pears'));
  expect(page.now()).toMatchObject({ data: 'plums of desk', loading: true, loadedOnce: false });
  await folders.fail(1, new Error('away'));
  expect(page.now()).toMatchObject({ data: 'plums of desk', error: { message: 'away' } });
  act(() => void page.now().reload());
  await folders.answer(2, 'pears of desk');
  expect(page.now()).toMatchObject({ data: 'pears of desk', error: null, loadedOnce: true });

  page.draw(inFolder('desk', null));
  expect(page.now()).toMatchObject({ data: 'pears of desk', loading: false });

  page.draw(inFolder('laptop', 'pears'));
  expect(page.now().data).toBeUndefined();
  expect(folders.calls.map(({ args: [key] }) => key.join())).toEqual([
    'desk,plums',
    'desk,pears',
    'desk,pears',
    'laptop,pears',
  ]);
});

test.each([
  [
    ['desk', 0, false],
    ['desk', 0, false],
  ],
  [['desk', ''], null],
  [[null, 'plums'], null],
  [['desk', undefined], null],
])('a key of all of %j is %j', (parts, key) => {
  expect(allOf(...parts)).toEqual(key);
});
