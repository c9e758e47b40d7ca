/*
 * Drives the search box on fake timers, with a finder whose requests stay open until a test
 * answers them. startSearch keeps them in the order they were made, so a test can answer a later
 * one first and see which result reaches the store.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { HubSkill } from '../ops/skills';
import { createHubSearch } from './hubSearch';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function startSearch() {
  const requests: { query: string; answer: (slugs: string[] | Error) => Promise<void> }[] = [];
  const search = createHubSearch(
    (query) =>
      new Promise<HubSkill[]>((resolve, reject) => {
        const answer = async (slugs: string[] | Error) => {
          if (slugs instanceof Error) reject(slugs);
          else resolve(slugs.map((slug) => ({ slug, name: slug })));
          // Advancing by zero lets the promise callbacks run, so the store has taken the answer
          // once this resolves.
          await vi.advanceTimersByTimeAsync(0);
        };
        requests.push({ query, answer });
      }),
  );
  const found = () => search.store.getState().results?.map(({ slug }) => slug) ?? null;
  return { search, requests, found };
}

// At 499 ms "p" is still waiting, and typing " pdf " cancels it; that runs trimmed after its own
// 500 ms, and submit repeats it. Submitting "x" cancels its timer, so it is asked once. The blank
// text cancels "y".
test('it searches once typing pauses, at once when submitted, and never for nothing', () => {
  const { search, requests } = startSearch();
  search.type('p');
  vi.advanceTimersByTime(499);
  search.type(' pdf ');
  vi.advanceTimersByTime(500);
  search.submit();
  search.type('x');
  search.submit();
  search.type('y');
  search.type(' ');
  vi.advanceTimersByTime(1000);
  expect(requests.map(({ query }) => query)).toEqual(['pdf', 'pdf', 'x']);
});

test('only the latest search counts, and none that was cleared', async () => {
  const { search, requests, found } = startSearch();
  search.type('a');
  search.submit();
  search.type('b');
  search.submit();
  await requests[1]?.answer(['b']);
  await requests[0]?.answer(['a']);
  expect(found()).toEqual(['b']);
  search.submit();
  await requests[2]?.answer(new Error('offline'));
  expect(search.store.getState()).toMatchObject({ results: [], error: new Error('offline') });
  search.submit();
  search.type('');
  // Clearing the text has already made this request outdated, so its answer changes nothing.
  await requests[3]?.answer(['b']);
  expect(search.store.getState()).toEqual({ text: '', results: null, searching: false, error: null });
});
