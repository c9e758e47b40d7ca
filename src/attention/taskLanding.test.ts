/*
 * Drives landings through fake timers and logs events and fallbacks as strings in one shared list,
 * so that a test can compare their exact order. The queue, the hosts and the open landings belong
 * to the module and outlast a test, so what one test leaves behind has to be settled before the
 * next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  claimForHost,
  onTaskLandingEvent,
  registerTaskLandingHost,
  requestTaskLanding,
  TASK_LANDING_CLAIM_MS,
  TASK_LANDING_LAND_MS,
  useTaskLandingStore,
} from './taskLanding';

let events: string[] = [];
let stop = () => {};

beforeEach(() => {
  vi.useFakeTimers();
  events = [];
  stop = onTaskLandingEvent(({ kind, cardId }) => events.push(`${cardId} ${kind}`));
});
afterEach(() => {
  // Landings still open fall back here, so that none stays queued for the next test to claim.
  vi.runAllTimers();
  stop();
  vi.useRealTimers();
});

const ask = (cardId: string, options?: { targetHasDrawer?: boolean }) =>
  requestTaskLanding({ sessionIds: ['s'], cardId }, () => events.push(`${cardId} elsewhere`), options);
const { landed } = useTaskLandingStore.getState();

test('where nothing can show the card, it opens elsewhere at once; a page that is there may take it', () => {
  expect(ask('a', { targetHasDrawer: false })).toBeNull();
  const unregister = registerTaskLandingHost('s');
  expect(ask('b', { targetHasDrawer: false })).not.toBeNull();
  unregister();
  // A second call must not lower the count again.
  unregister();
  expect(ask('c', { targetHasDrawer: false })).toBeNull();
  expect(events).toEqual(['a elsewhere', 'b requested', 'c elsewhere']);
});

test('a request that no page claims falls back once, and can no longer be claimed', () => {
  ask('a');
  vi.advanceTimersByTime(TASK_LANDING_CLAIM_MS);
  expect(claimForHost(['s'], null)).toBeNull();
  expect(events).toEqual(['a requested', 'a fallback', 'a elsewhere']);
});

test('the time to land counts from the claim; what comes later opens nothing', () => {
  const id = ask('a')?.id ?? 0;
  vi.advanceTimersByTime(1000);
  // Claimed at 1000 ms, the landing has until 5000 ms: nothing has fallen back at 4999 ms, and one
  // more millisecond ends it.
  claimForHost(['other', 's'], null);
  vi.advanceTimersByTime(TASK_LANDING_LAND_MS - 1);
  expect(events).toEqual(['a requested', 'a claimed']);
  vi.advanceTimersByTime(1);
  expect(events.slice(2)).toEqual(['a fallback', 'a elsewhere']);
  expect(landed(id)).toBe(false);
});

test('a page keeps the newest card; those that it replaces open nowhere', () => {
  const first = ask('a')?.id ?? 0;
  ask('b');
  // One call claims both, oldest first, so `b` supersedes `a` and is returned.
  const replaced = claimForHost(['s'], null)?.id ?? 0;
  const newest = ask('c')?.id ?? 0;
  expect(claimForHost(['s'], replaced)).toMatchObject({ cardId: 'c' });
  expect([landed(first), landed(replaced), landed(newest), landed(newest)]).toEqual([
    false,
    false,
    true,
    false,
  ]);
  // Settling clears a landing's timer, so running them all must add no fallback.
  vi.runAllTimers();
  expect(events.filter((event) => !/requested|claimed/.test(event))).toEqual([
    'a superseded',
    'b superseded',
    'c landed',
  ]);
});
