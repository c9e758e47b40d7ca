/*
 * Drives the sending order with a clock and requests that move only when a test says so. `send`
 * starts a message whose attempts fail with the given errors first, `run` answers the requests one
 * by one and lets time pass, and `ends` records how each message finished. Whether messages wait
 * depends on the machine's row in the shared store, which is therefore reset before each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { RpcError } from '@/utils/rpcError';
import { noteAccountChange } from '../server/captureAccount';
import { storage } from '../store/storage';
import { machineRow, sessionRow } from '../store/testRecords.fixture';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { createSendingOrder, type SendingTurn } from './sendingOrder';

const setMachine = (active: boolean) => storage.getState().applyMachines([machineRow({ active })]);

function setUp() {
  const clock = manualClock();
  const calls = requestsByHand<[id: string], string>();
  const waiting: string[] = [];
  /** Whether the machine starts the agent anew for the next message. */
  const agent = { isAsleep: false };
  const wake = async () => {
    const status = agent.isAsleep ? 'reconnected' : 'already_connected';
    agent.isAsleep = false;
    return status;
  };
  const order = createSendingOrder((_sessionId, id) => waiting.push(id), clock, wake);
  const ends: string[] = [];
  const send = (id: string, failures: Error[] = [], mayBeStarting = false) => {
    const attempt = async (turn: SendingTurn) => {
      turn.begin();
      // The request stays open until the test answers it, and a planned failure is thrown only
      // then. By that time `begin` has marked the message as being called, as with a request that
      // really went out.
      const answer = await calls.ask(id);
      const failure = failures.shift();
      if (failure) throw failure;
      return answer;
    };
    const sent = order.send('a', id, attempt, mayBeStarting);
    sent.then(
      (answer) => ends.push(`${id} ${answer}`),
      () => ends.push(`${id} refused`),
    );
  };
  /** Lets each call end as soon as it is made. Returns them in their order. */
  const run = async (times: number, pauseMs = 5_000) => {
    // The ids of the requests, repeats included, so that a test sees both the order and what went
    // out again.
    const made: string[] = [];
    for (let time = 0; time < times; time++) {
      await settled();
      if (calls.waiting.length > 1) throw new Error('Two messages at a time');
      const call = calls.waiting.shift();
      if (call) made.push(...call.args);
      call?.answer('taken');
      await settled();
      // The default of 5 s is the longest pause between two attempts, so a repeat is due by the
      // next round.
      clock.pass(pauseMs);
    }
    return made;
  };
  return { ...order, agent, clock, calls, waiting, ends, send, run };
}

beforeEach(() => {
  // `true` replaces the whole state instead of merging into it, so no machine or session of an
  // earlier test remains.
  storage.setState(storage.getInitialState(), true);
  storage.getState().applySessions([sessionRow()]);
});

test('messages wait for their machine, and leave in their order when it is back', async () => {
  const { send, run, waiting, ends } = setUp();
  setMachine(false);
  for (const id of ['1', '2']) send(id);
  expect(waiting).toEqual(['1', '2']);
  expect(await run(2)).toEqual([]);
  setMachine(true);
  // It comes too late to overtake the others.
  send('3');
  expect(await run(4)).toEqual(['1', '2', '3']);
  expect(ends).toEqual(['1 taken', '2 taken', '3 taken']);
});

// A repeat of the first message comes before the second, as its turn ends only when it is taken or
// refused.
test.each<[failure: Error, calls: string[], end: string]>([
  [new RpcError('machine-offline', 'Target machine is offline: m'), ['1', '1', '2'], '1 taken'],
  [new RpcError('unsent', 'Socket not connected'), ['1', '1', '2'], '1 taken'],
  [new RpcError('disconnected', 'transport close'), ['1', '1', '2'], '1 taken'],
  [new RpcError('timeout', 'timed out'), ['1', '1', '2'], '1 taken'],
  [new RpcError('refused', 'too long'), ['1', '2'], '1 refused'],
])(
  'after "%s", a message goes out again before the next one unless it was refused',
  async (failure, made, end) => {
    const { send, run, ends } = setUp();
    send('1', [failure]);
    send('2');
    expect(await run(4)).toEqual(made);
    expect(ends).toEqual([end, '2 taken']);
  },
);

// An agent that is awake is given up at the second "not available". One that was just started has
// 10 s: with pauses growing by 500 ms, its attempts fall at 0, 0.5, 1.5, 3, 5, 7.5 and 10.5 s.
// Five failures thus end with success at 7.5 s, and endless ones with a refusal at 10.5 s.
test.each([
  { is: 'awake', unavailable: 1, seconds: 2, end: 'taken' },
  { is: 'awake', unavailable: 99, seconds: 1, end: 'refused' },
  { is: 'asleep', unavailable: 5, seconds: 8, end: 'taken' },
  { is: 'asleep', unavailable: 99, seconds: 15, end: 'refused' },
  { is: 'perhaps starting', unavailable: 5, seconds: 8, end: 'taken' },
])(
  'while an agent that is $is is unavailable $unavailable times, its message is $end within $seconds s',
  async ({ is, unavailable, seconds, end }) => {
    const { agent, send, run, ends } = setUp();
    agent.isAsleep = is === 'asleep';
    const failure = new RpcError('machine-not-connected', 'RPC method not available');
    send('1', Array<Error>(unavailable).fill(failure), is === 'perhaps starting');
    await run(seconds * 2, 500);
    expect(ends).toEqual([`1 ${end}`]);
  },
);

test('what is called back while it waits is free at once, unless the machine may have it', async () => {
  const { send, run, callBack, calls, ends } = setUp();
  send('lost', [new RpcError('timeout', 'timed out')]);
  for (const id of ['waits', 'goes']) send(id);
  await settled();
  setMachine(false);
  // The answer is dropped for the timeout. 'lost' was being called, so its outcome becomes
  // 'failed', and it now pauses before a repeat while still holding the turn.
  calls.next().answer('');
  await settled();
  expect(await callBack('a', 'waits')).toBe('unsent');
  // The first entry with this id is aborted but still in the queue. The second call back has to
  // skip it and find the new one, which is why 'waits' ends twice.
  send('waits');
  expect(await callBack('a', 'waits')).toBe('unsent');
  expect(await callBack('a', 'lost')).toBe('failed');
  setMachine(true);
  expect(await run(3)).toEqual(['goes']);
  expect(ends).toEqual(['lost null', 'waits null', 'goes taken', 'waits null']);
});

test.each([
  ['the conversation is deleted', () => storage.getState().deleteSession('a')],
  ['another account signs in', noteAccountChange],
])('nothing is sent after %s', async (_, happens) => {
  const { send, run, ends } = setUp();
  setMachine(false);
  for (const id of ['1', '2']) send(id);
  await settled();
  happens();
  // Any change of the store makes a waiting message check its conditions again. With the machine
  // in reach, only `isWanted` still keeps both from going out.
  setMachine(true);
  expect(await run(3)).toEqual([]);
  expect(ends).toEqual(['1 null', '2 null']);
});

test('a brief interruption is no reason to show a message elsewhere, a longer one is', async () => {
  const { send, calls, waiting, clock } = setUp();
  send('1', [new RpcError('disconnected', 'transport close')]);
  await settled();
  setMachine(false);
  calls.next().answer('');
  await settled();
  // This ends the pause of 500 ms after the failure. Only then does the message find its machine
  // away and start the 2 s of `BRIEF_MS`, which the next 3 s exceed.
  clock.pass(1_000);
  await settled();
  expect(waiting).toEqual([]);
  clock.pass(3_000);
  expect(waiting).toEqual(['1']);
});
