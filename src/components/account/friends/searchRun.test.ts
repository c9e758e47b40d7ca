import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createSearchRun } from './searchRun';

type Asked = { query: string; answer(results: string[]): void; fail(): void };

let asked: Asked[];
let run: ReturnType<typeof createSearchRun<string>>;

const search = (query: string) =>
  new Promise<string[]>((answer, reject) => {
    asked.push({ query, answer, fail: () => reject(new Error('down')) });
  });
const type = (...texts: string[]) => {
  for (const text of texts) run.setQuery(text, search);
};
const rest = (ms = 300) => vi.advanceTimersByTimeAsync(ms);
const queries = () => asked.map(({ query }) => query);
const settle = async (act: (search: Asked) => void) => {
  act(asked.at(-1) ?? expect.fail('nothing was asked'));
  await rest(0);
};

beforeEach(() => {
  vi.useFakeTimers();
  asked = [];
  run = createSearchRun<string>();
});
afterEach(() => {
  run.stop();
  vi.useRealTimers();
});

test('only what rests is searched, and once', async () => {
  type('a', 'ab', 'abc');
  await rest(299);
  expect(queries()).toEqual([]);
  await rest(1);
  expect(run.store.getState()).toEqual({ results: [], isSearching: true });
  await settle(({ answer }) => answer(['abcd']));
  type('  ');
  expect(run.store.getState()).toEqual({ results: [], isSearching: false });
  type('abc');
  expect(run.store.getState()).toEqual({ results: ['abcd'], isSearching: false });
  await rest(60_000);
  expect(queries()).toEqual(['abc']);
});

test('a text that rested during another search is searched when that one ends', async () => {
  type('al');
  await rest();
  type('alice');
  await rest();
  expect(queries()).toEqual(['al']);
  await settle(({ answer }) => answer(['al', 'alice']));
  expect(run.store.getState()).toEqual({ results: ['al', 'alice'], isSearching: true });
  await settle(({ answer }) => answer(['alice']));
  expect(run.store.getState()).toEqual({ results: ['alice'], isSearching: false });
  expect(queries()).toEqual(['al', 'alice']);
});

test('another search answers the same text anew', async () => {
  run.setQuery('al', async () => []);
  await rest();
  type('al');
  await rest();
  await settle(({ answer }) => answer(['alice']));
  expect(run.store.getState()).toEqual({ results: ['alice'], isSearching: false });
});

test('a late answer does not cover what is known of the newest text', async () => {
  type('a');
  await rest();
  await settle(({ answer }) => answer(['a']));
  type('ab');
  await rest();
  type('a');
  await settle(({ answer }) => answer(['ab']));
  expect(run.store.getState()).toEqual({ results: ['a'], isSearching: false });
});

test('a search that fails is repeated after growing pauses, and gives way to the next text', async () => {
  type('al');
  await rest();
  await settle(({ fail }) => fail());
  await rest(1000);
  await settle(({ fail }) => fail());
  await rest(1999);
  expect(queries()).toEqual(['al', 'al']);
  type('alice');
  await rest();
  expect(queries()).toEqual(['al', 'al', 'alice']);

  await settle(({ fail }) => fail());
  run.stop();
  await rest(60_000);
  expect(asked).toHaveLength(3);
});
