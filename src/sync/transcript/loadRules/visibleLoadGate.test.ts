/*
 * Checks when a request starts a load, joins the running one or leaves one more load behind it.
 * The gate keeps no state itself: the tests hand the `inflight` of one call to the next.
 */
import { expect, test } from 'vitest';
import { requestVisibleLoad, settleVisibleLoad, type VisibleLoadWish } from './visibleLoadGate';

const sample = { updatedAt: 100, seq: 5, lastReplyTurnId: null };
const newer = { ...sample, seq: 6 };

test('a request joins the running load unless it is forced or the list has changed since', () => {
  const { action, inflight } = requestVisibleLoad(null, sample, {});
  expect(action).toBe('start');
  const joined = requestVisibleLoad(inflight, sample, {});
  expect(joined).toEqual({ action: 'join', inflight });
  expect(settleVisibleLoad(joined.inflight)).toBeNull();

  // Both calls reuse the first `inflight`, which queueing leaves untouched because it returns a
  // new object.
  expect(requestVisibleLoad(inflight, newer, {}).action).toBe('queue-follow-up');
  expect(requestVisibleLoad(inflight, sample, { force: true }).action).toBe('queue-follow-up');
});

const quiet = { force: true, silent: true, preserveViewport: true };

// A flag survives only if all queued wishes set it. In the second row the middle wish omits
// `preserveViewport`, and the last one can't bring it back.
test.each<{ wishes: VisibleLoadWish[]; silent: boolean; preserveViewport: boolean }>([
  { wishes: [quiet, quiet], silent: true, preserveViewport: true },
  { wishes: [quiet, { force: true, silent: true }, quiet], silent: true, preserveViewport: false },
  {
    wishes: [{ force: true, preserveViewport: true }, quiet],
    silent: false,
    preserveViewport: true,
  },
])('the wishes of a running load leave one load behind: %j', ({ wishes, silent, preserveViewport }) => {
  let { inflight } = requestVisibleLoad(null, sample, {});
  for (const wish of wishes) ({ inflight } = requestVisibleLoad(inflight, sample, wish));
  expect(settleVisibleLoad(inflight)).toEqual({ force: true, silent, preserveViewport });
});
