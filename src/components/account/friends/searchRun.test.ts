import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createSearchRun } from './searchRun';

type SearchCall = { query: string; answer(results: string[]): void; fail(): void };

let calls: SearchCall[];
let run: ReturnType<typeof createSearchRun<string>>;

const search = (query: string) =>
  new Promise<string[]>((answer, reject) => {
    calls.push({ query, answer, fail: () => reject(new Error('down')) });
  });
const type = (...texts: string[]) => {
  for (const text of texts) run.setQuery(text, search);
};
const rest = (ms = 300) => vi.advanceTimersByTimeAsync(ms);
const queries = () => calls.map(({ query }) => query);
const settle = async (act: (search: SearchCall) => void) => {
  act(calls.at(-1) ?? expect.fail('nothing was asked'));
  await rest(0);
};

beforeEach(() => {
  vi.useFakeTimers();
  calls = [];
  run = createSearchRun<string>();
});
afterEach(() => {
  run.stop();
  vi.useRealTimers();
});

test('searches once after the user has stopped typing', async () => {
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

test('a text that was typed during a search is searched after it', async () => {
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

test('a new search function searches the same text again', async () => {
  run.setQuery('al', async () => []);
  await rest();
  type('al');
  await rest();
  await settle(({ answer }) => answer(['alice']));
  expect(run.store.getState()).toEqual({ results: ['alice'], isSearching: false });
});

test('a late answer does not replace the results of the latest text', async () => {
  type('a');
  await rest();
  await settle(({ answer }) => answer(['a']));
  type('ab');
  await rest();
  type('a');
  await settle(({ answer }) => answer(['ab']));
  expect(run.store.getState()).toEqual({ results: ['a'], isSearching: false });
});

test('a failed search is repeated with growing delays until the text changes', async () => {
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
  expect(calls).toHaveLength(3);
});
