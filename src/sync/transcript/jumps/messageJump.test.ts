/*
 * Checks the life of a pending jump, the retries of the load around its message, and the choice of
 * the next step while its row is searched for. Time and answers are driven by hand: a test answers
 * a request, lets the waiting code run, and then moves the clock, in that order. Pending jumps
 * live in the module and outlast a test, so the tests clear the ones they request.
 */
import { expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { requestsByHand, settled } from '../windowSync/requestsByHand.fixture';
import {
  attemptAnchoredLoad,
  cancelMessageJump,
  consumeMessageJump,
  messageJumpHoldsTail,
  nextJumpStep,
  onMessageJumpSettled,
  peekMessageJump,
  releaseMessageJumpHold,
  requestMessageJump,
} from './messageJump';

test('a jump holds the tail for 20 seconds, and stays pending until it is settled', () => {
  const settledSessions: string[] = [];
  const end = onMessageJumpSettled((sessionId) => settledSessions.push(sessionId));
  // A jump without a session or without a message is ignored. Cancelling when nothing is pending
  // tells no listener, as the empty list further down confirms.
  requestMessageJump('', 'm');
  requestMessageJump('a', '');
  cancelMessageJump('a');
  expect(peekMessageJump('a')).toBeNull();

  requestMessageJump('a', 'm', 1000);
  // Requested at 1000, the hold covers times below 21,000 and is over at exactly that moment.
  expect([messageJumpHoldsTail('a', 20_999), messageJumpHoldsTail('a', 21_000)]).toEqual([true, false]);
  // Releasing the hold lets the tail load again but leaves the jump pending, so no listener is
  // told yet.
  releaseMessageJumpHold('a');
  expect(messageJumpHoldsTail('a', 1000)).toBe(false);
  expect(peekMessageJump('a')).toEqual({ sessionId: 'a', messageId: 'm' });
  expect(settledSessions).toEqual([]);
  cancelMessageJump('a');
  expect([peekMessageJump('a'), settledSessions]).toEqual([null, ['a']]);
  end();
});

test('ending a jump does not end one that was requested meanwhile, even to the same message', () => {
  requestMessageJump('a', 'm');
  const first = peekMessageJump('a');
  requestMessageJump('a', 'm');
  if (first) consumeMessageJump(first);
  const second = peekMessageJump('a');
  // Both jumps have equal contents, so comparing ids could not tell the finished one from the new
  // one.
  expect(second).toEqual(first);
  if (second) consumeMessageJump(second);
  expect(peekMessageJump('a')).toBeNull();
});

test('the rows around a message are requested three times at most, after growing pauses', async () => {
  const clock = manualClock();
  const loads = requestsByHand<[], boolean>();
  const outcome = attemptAnchoredLoad(loads.ask, () => true, clock);
  // A failed request counts as an attempt, just like one answered with false, and does not reject
  // the outcome.
  loads.next().fail();
  await settled();
  // The first pause is 250 ms: nothing is asked at 249, and the second request comes with the next
  // millisecond. The pause after that is 500.
  clock.pass(249);
  await settled();
  expect(loads.waiting).toHaveLength(0);
  clock.pass(1);
  await settled();
  loads.next().answer(false);
  await settled();
  clock.pass(500);
  await settled();
  // No pause follows the third attempt, so the outcome arrives without moving the clock.
  loads.next().answer(false);
  expect(await outcome).toBe(false);
});

test('nothing more is requested for a jump that was given up during the pause', async () => {
  const clock = manualClock();
  const loads = requestsByHand<[], boolean>();
  let isWanted = true;
  const outcome = attemptAnchoredLoad(loads.ask, () => isWanted, clock);
  loads.next().answer(false);
  await settled();
  // The jump is given up after the pause has begun, so this passes only if the check is repeated
  // when the pause ends.
  isWanted = false;
  clock.pass(250);
  expect(await outcome).toBe(false);
  expect(loads.waiting).toHaveLength(0);
});

/**
 * On its own this describes a message that no row contains, with one page left before the limit of
 * 20. Each case below changes just what it is about.
 */
const search = {
  rows: [
    { id: 'r1#0', realID: 'r1' },
    { id: 'r2#0' },
    { id: 'tool-group-r3', persistedMessageIds: ['r3', 'r4'] },
  ],
  messageId: 'r9',
  hasOlder: true,
  isLoadingOlder: false,
  pagesLoaded: 19,
  isCachePlaceholder: false,
  isLoaded: true,
};

// The cases also fix the precedence: cached or unloaded rows mean waiting even if one matches,
// while a match wins over an older page that is still loading.
test.each<[string, Partial<typeof search>, ReturnType<typeof nextJumpStep>]>([
  ['the rows are only cached', { messageId: 'r1', isCachePlaceholder: true }, { kind: 'wait' }],
  ['nothing was loaded yet', { messageId: 'r1', isLoaded: false }, { kind: 'wait' }],
  ["a row has the record's id", { messageId: 'r1', isLoadingOlder: true }, { kind: 'scroll', index: 0 }],
  ['a row has the very id', { messageId: 'r2#0' }, { kind: 'scroll', index: 1 }],
  ['a row has the record folded into it', { messageId: 'r4' }, { kind: 'scroll', index: 2 }],
  ['an older page is coming', { isLoadingOlder: true }, { kind: 'wait' }],
  ['there may be a twentieth page', {}, { kind: 'loadOlder' }],
  ['twenty pages were in vain', { pagesLoaded: 20 }, { kind: 'notFound' }],
  ['there is nothing older', { hasOlder: false, rows: [] }, { kind: 'notFound' }],
])('the next step when %s', (_, change, step) => {
  expect(nextJumpStep({ ...search, ...change })).toEqual(step);
});
