// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import type { SessionSearchAnswer } from '@/sync/ops/sessionLists';
import { drawHook } from '@/utils/drawHook.fixture';
import { useSessionSearch } from './useSessionSearch';

/**
 * Vitest moves `vi.mock` above the imports, so the object that its factory uses must be hoisted
 * too. A search rejects until `open` has put a recorder in place.
 */
const searches = vi.hoisted(() => ({
  ask: (..._query: [string, { query: string }]): Promise<unknown> => Promise.reject(),
}));
vi.mock('@/sync/ops/sessionLists', () => ({
  // `ask` is looked up at the time of each call, so every test can replace it after the module has
  // been mocked.
  machineSearchSessions: (...query: [string, { query: string }]) => searches.ask(...query),
}));
vi.mock('@/sync/personas/useMachineSupportsSessionSearch', () => ({
  useMachineSupportsSessionSearch: (machineId?: string) => machineId === 'new-machine',
}));
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The asynchronous variant also lets promises settle between timers, and `act` applies the
 * resulting state updates.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
/**
 * The title doubles as the id, so `found` tells which answer is shown.
 */
const answerOf = (title: string): SessionSearchAnswer => ({
  results: [{ sessionId: title, title, archived: false, hitCount: 0, hits: [] }],
  truncated: false,
  scannedSessions: 1,
});

/**
 * Mounts the hook with a fresh recorder. Calls stay pending until the test answers them by index,
 * in whatever order it needs.
 */
function open(machineId: string, query = '') {
  const { call, calls, answer } = manualCalls<[string, { query: string }], unknown>();
  searches.ask = call;
  const search = drawHook(() => useSessionSearch(machineId, query));
  return {
    answer,
    type: (text: string) => act(() => search.now().setQuery(text)),
    searchNow: () => act(() => search.now().searchNow()),
    queries: () => calls.map(({ args: [, { query: words }] }) => words),
    found: () => search.now().answer.data?.results.map(({ title }) => title),
  };
}

test('searches once the user has stopped typing, and only the answer to the last query counts', async () => {
  const page = open('new-machine', 'be');
  // One millisecond short of the delay. Typing then restarts the wait, so after 698 ms in all
  // nothing has been asked, and one more millisecond sends "bea".
  await wait(349);
  page.type('bea');
  await wait(349);
  expect(page.queries()).toEqual([]);
  await wait(1);
  page.type('beans ');
  // Asks at once, with the trailing space trimmed.
  page.searchNow();
  expect(page.queries()).toEqual(['bea', 'beans']);
  // The later query is answered first, and the late answer to "bea" must not replace it. The
  // second that follows outlasts the timer still running for "beans", which must not cause a third
  // call.
  await page.answer(1, answerOf('of beans'));
  await page.answer(0, answerOf('of bea'));
  await wait(1000);
  expect([page.queries().length, page.found()]).toEqual([2, ['of beans']]);
});

test('an empty field shows nothing, even if the answer comes later', async () => {
  const page = open('new-machine', 'beans');
  await wait(350);
  // A blank text trims to nothing and clears the search while its call is still pending.
  page.type(' ');
  await page.answer(0, answerOf('of beans'));
  await wait(1000);
  expect([page.queries(), page.found()]).toEqual([['beans'], undefined]);
});

test('a machine that is too old is not asked while the user types', async () => {
  const page = open('old-machine', 'beans');
  // Far longer than the 350 ms after which a capable machine would have been asked.
  await wait(1000);
  expect(page.queries()).toEqual([]);
});
