/*
 * Drives the search by hand: the tests decide when a request is answered and how much time passes,
 * and then compare the number of requests and the views shown. The first 'resolving' is never
 * among the views, since the search starts in that state and reports only changes.
 */
import { expect, test } from 'vitest';
import { SESSION_UNREACHABLE_AFTER_MS, type SessionProbeResult } from '@/sync/sessionExistence';
import { settled } from '@/sync/transcript/windowSync/requestsByHand.fixture';
import { manualClock } from '@/utils/manualClock.fixture';
import { searchForSession } from './searchForSession';

type Outcome = SessionProbeResult['kind'];

function setUp() {
  const clock = manualClock();
  // Holds the function that answers each request, so its length is the number of searches so far.
  const calls: ((outcome: Outcome) => void)[] = [];
  const views: string[] = [];
  const search = searchForSession(
    () => new Promise((answer) => calls.push(answer)),
    (view) => views.push(view),
    clock,
  );
  // Answers the latest request, then lets the search react before the test moves the clock.
  const answer = async (outcome: Outcome) => {
    calls.at(-1)?.(outcome);
    await settled();
  };
  return { clock, calls, views, search, answer };
}

test('it repeats the search after growing pauses, even once the session counts as unreachable', async () => {
  const { clock, calls, views, answer, search } = setUp();
  await answer('unknown');
  clock.pass(1000);
  await answer('unknown');
  // The second pause is 2000 ms, so one millisecond less must not start the third search.
  clock.pass(1999);
  expect(calls).toHaveLength(2);
  clock.pass(SESSION_UNREACHABLE_AFTER_MS);
  expect(calls).toHaveLength(3);
  await answer('unknown');
  // Asks at once and starts a new deadline, which the next step misses by one millisecond. So
  // 'unreachable' isn't reported again.
  search.restart();
  clock.pass(SESSION_UNREACHABLE_AFTER_MS - 1);
  expect(calls).toHaveLength(4);
  expect(views).toEqual(['unreachable', 'resolving']);
});

test('a machine that comes online is asked, even after the others said that the session is gone', async () => {
  const { clock, calls, views, search, answer } = setUp();
  // The first request is still open, so this only notes that another must follow its answer.
  search.wake();
  expect(calls).toHaveLength(1);
  await answer('notFound');
  expect(calls).toHaveLength(2);
  await answer('notFound');
  // After "not found", no retry is pending, so time alone starts no search.
  clock.pass(SESSION_UNREACHABLE_AFTER_MS);
  expect(calls).toHaveLength(2);
  search.wake();
  await answer('unknown');
  expect(views).toEqual(['deleted', 'resolving']);
});

test('an answer that comes after the end is ignored', async () => {
  const { clock, views, search, answer } = setUp();
  search.end();
  await answer('notFound');
  clock.pass(SESSION_UNREACHABLE_AFTER_MS);
  expect(views).toEqual([]);
});
