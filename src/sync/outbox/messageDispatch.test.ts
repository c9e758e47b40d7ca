/*
 * Runs the message dispatch against an outbox whose requests stay open until the test answers or
 * fails them, so that a withdrawal can be placed at an exact point of a send. A send first asks
 * for a wake, then calls the machine's queue, or tries the running turn first when it steers. A
 * withdrawal may go on to a removal and, if that finds nothing, to a read of the transcript
 * through details. Between these steps a test awaits settled(), so that the next request is there
 * to be answered.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { storage } from '../store/storage';
import type { OutboxMessage } from '../submissions/outboxMessage';
import { addRemembered } from '../submissions/submissions';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { createMessageDispatch } from './messageDispatch';
import { composed, openOutbox, shown, stored } from './outbox.fixture';

/** A machine that answers when the test wants. */
function setUp() {
  const wakes = requestsByHand<[sessionId: string], null>();
  const outbox = openOutbox(wakes.ask);
  // With a turn running the session is busy, so queue() shows a message as queued; in an idle
  // session it would begin as sending.
  storage.getState().applySessionActivity('a', { kind: 'turn-start', at: 2 });
  const calls = requestsByHand<[string, OutboxMessage], { messages: []; dispatched: boolean }>();
  const removals = requestsByHand<[string, string], { messages: []; removed: boolean }>();
  const direct = requestsByHand<[sessionId: string, text: string], { accepted: boolean }>();
  const dispatch = createMessageDispatch({
    outbox: { ...outbox, ...outbox.members, sendMessage: direct.ask },
    queueMessage: calls.ask,
    unqueueMessage: removals.ask,
    waitUntilConnected: async () => {},
  });
  return { ...outbox, wakes, calls, removals, direct, dispatch, message: composed('m') };
}

const submissions = () => shown().submissions;
const waits = { messages: [] as [], dispatched: false };
const removed = { messages: [] as [], removed: true };
/**
 * On its own this doesn't tell whether the agent took the message, an earlier removal worked or
 * the machine never got it. The transcript and the fate of the earlier calls decide that.
 */
const notThere = { messages: [] as [], removed: false };

let road: ReturnType<typeof setUp>;
beforeEach(() => {
  road = setUp();
});
afterEach(() => road.endOutbox());

test('a message that is withdrawn before its call begins is free at once, and the machine never receives it', async () => {
  const { dispatch, message, wakes, calls, removals } = road;
  const sent = dispatch.queue('a', message);
  expect(submissions()).toEqual(['m queued']);
  await settled();
  // The wake is still open, so callBack reports the message as unsent and no removal is needed.
  // The very object that was queued comes back, hence toBe.
  expect(await dispatch.withdraw('a', 'm')).toBe(message);
  wakes.next().answer(null);
  await sent;
  expect([...calls.waiting, ...removals.waiting]).toEqual([]);
  expect(submissions()).toEqual(['m forgotten']);
});

test('a message of which the device has only the words stays on its machine until that has answered', async () => {
  const { dispatch, message, removals } = road;
  storage.getState().applySubmissions('a', addRemembered(undefined, [message]));
  // A remembered submission is refused before the withdrawal is marked as begun, so its state
  // stays as it was.
  expect(await dispatch.withdraw('a', 'm')).toBe('unanswered');
  expect(removals.waiting).toEqual([]);
  expect(submissions()).toEqual(['m queued']);
});

test('a message is not sent when its caller may no longer write once the machine is awake', async () => {
  const { dispatch, message, wakes, calls } = road;
  // This check runs after the wake and right before the queue call. What it throws marks the
  // bubble as failed and also rejects the promise of queue().
  const sent = dispatch.queue('a', message, () => {
    throw new Error('another account');
  });
  await settled();
  wakes.next().answer(null);
  await expect(sent).rejects.toThrow('another account');
  expect(calls.waiting).toEqual([]);
  expect(submissions()).toEqual(['m failed']);
});

type End = 'fails' | 'is there' | 'is not there';

// When the removal finds nothing and the transcript lacks the message too, the call decides: after
// an answered call someone else must have taken it (claimed), after a failed one it may never have
// arrived, so it is free. If the transcript can't be read after a failed call, the result is
// unanswered. A removal that fails is unanswered whatever the call did, and the transcript isn't
// asked.
test.each<{ call: 'answers' | 'fails'; removal: End; transcript?: End; outcome: string; state: string }>([
  { call: 'answers', removal: 'is there', outcome: 'free', state: 'forgotten' },
  { call: 'answers', removal: 'is not there', transcript: 'is there', outcome: 'none', state: 'forgotten' },
  {
    call: 'answers',
    removal: 'is not there',
    transcript: 'is not there',
    outcome: 'claimed',
    state: 'forgotten',
  },
  { call: 'answers', removal: 'fails', outcome: 'unanswered', state: 'queued' },
  { call: 'fails', removal: 'is there', outcome: 'free', state: 'forgotten' },
  { call: 'fails', removal: 'is not there', transcript: 'is there', outcome: 'none', state: 'forgotten' },
  { call: 'fails', removal: 'is not there', transcript: 'is not there', outcome: 'free', state: 'forgotten' },
  { call: 'fails', removal: 'is not there', transcript: 'fails', outcome: 'unanswered', state: 'queued' },
  { call: 'fails', removal: 'fails', outcome: 'unanswered', state: 'queued' },
])('withdrawn while its call runs, which $call; the removal: $removal', async (row) => {
  const { dispatch, message, wakes, calls, removals, details } = road;
  const sent = dispatch.queue('a', message);
  await settled();
  wakes.next().answer(null);
  await settled();
  const withdrawal = dispatch.withdraw('a', 'm');
  // The first withdrawal is still under way, so a second one finds nothing to do and must not
  // start another removal.
  expect(await dispatch.withdraw('a', 'm')).toBeNull();
  await settled();
  // The removal waits for the call to end. If it overtook the call it would find nothing, and the
  // message could still enter the queue afterwards.
  expect(removals.waiting).toEqual([]);

  if (row.call === 'fails') calls.next().fail();
  else calls.next().answer(waits);
  // Resolves even in the rows where the call fails: the withdrawal has taken over the message, and
  // learns of the failure through callBack.
  await sent;
  if (row.removal === 'fails') removals.next().fail();
  else removals.next().answer(row.removal === 'is there' ? removed : notThere);
  await settled();
  if (row.transcript === 'fails') details.next().fail();
  else if (row.transcript) details.next().answer(row.transcript === 'is there' ? [stored('m')] : []);
  const outcome = await withdrawal;
  expect(outcome === message ? 'free' : (outcome ?? 'none')).toBe(row.outcome);
  expect(submissions()).toEqual([`m ${row.state}`]);
});

test('a removal whose answer was lost is recognised at the next try', async () => {
  const { dispatch, message, wakes, calls, removals, details } = road;
  const sent = dispatch.queue('a', message);
  await settled();
  wakes.next().answer(null);
  await settled();
  calls.next().answer(waits);
  await sent;

  const first = dispatch.withdraw('a', 'm');
  await settled();
  removals.next().fail();
  expect(await first).toBe('unanswered');
  // The failed removal left the submission marked as unsure, so this try starts out assuming that
  // the message may be gone already. Not there plus an empty transcript therefore means removed,
  // where the same answers on a first try after an answered call mean claimed.
  const second = dispatch.withdraw('a', 'm');
  await settled();
  removals.next().answer(notThere);
  await settled();
  details.next().answer([]);
  expect(await second).toBe(message);
});

test('messages reach the machine in the order in which they were written', async () => {
  const { dispatch, message, wakes, calls } = road;
  void dispatch.queue('a', message);
  void dispatch.queue('a', composed('n'));
  for (const id of ['m', 'n']) {
    await settled();
    // One wake and no call: n doesn't even ask for its wake until the call of m has been answered.
    expect([wakes.waiting.length, calls.waiting.length]).toEqual([1, 0]);
    wakes.next().answer(null);
    await settled();
    expect(calls.waiting.map(({ args }) => args[1].id)).toEqual([id]);
    calls.next().answer(waits);
  }
});

test('a message that cannot be steered waits in the queue, and can be taken back while it gets there', async () => {
  const { dispatch, message, wakes, calls, removals, direct } = road;
  const steered = dispatch.steer('a', message);
  expect(submissions()).toEqual(['m sending']);
  await settled();
  wakes.next().answer(null);
  await settled();
  // This failure is neither a permanent refusal nor one after which the message may have run;
  // either of those would mark it as failed. So it is rolled back to queued and goes on to the
  // queue call within the same send.
  direct.next().fail();
  await settled();
  expect(submissions()).toEqual(['m queued']);
  const withdrawal = dispatch.withdraw('a', 'm');
  calls.next().answer(waits);
  // The withdrawal makes the delivery end with null, which steer() reports as false, just as if
  // the message had been queued.
  expect(await steered).toBe(false);
  removals.next().answer(removed);
  expect(await withdrawal).toBe(message);
  expect(submissions()).toEqual(['m forgotten']);
});

test.each([
  { rows: [stored('m')], calls: 0, state: 'forgotten' },
  { rows: [], calls: 1, state: 'queued' },
])(
  'what an earlier run sent goes out $calls times if the machine has $rows.length records of it',
  async (row) => {
    const { dispatch, message, wakes, calls, details } = road;
    const sent = dispatch.resume('a', message);
    expect(submissions()).toEqual(['m queued']);
    await settled();
    wakes.next().answer(null);
    await settled();
    // A resumed message is looked up in the transcript before the queue call. With one record it
    // is settled and resume() gives false; with none the call goes out and it gives true.
    details.next().answer(row.rows);
    await settled();
    expect(calls.waiting).toHaveLength(row.calls);
    calls.waiting.shift()?.answer(waits);
    expect(await sent).toBe(row.calls === 1);
    expect(submissions()).toEqual([`m ${row.state}`]);
  },
);
