import { beforeEach, expect, test } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { manualClock } from '@/utils/manualClock.fixture';
import { POLL_RETRY_MS, startMachinePoll } from './machinePoll';
import { announceMachineReturns } from './machineReturns';

const EVERY_MS = 60_000;

let clock: ReturnType<typeof manualClock>;
let reads: ReturnType<typeof manualCalls<[], void>>;
let hint: () => void;

beforeEach(() => {
  clock = manualClock();
  reads = manualCalls();
});

function start(more = {}) {
  const watch = (readSoon: () => void) => {
    hint = readSoon;
    return () => {};
  };
  return startMachinePoll('m', reads.call, { everyMs: EVERY_MS, watch, clock, ...more });
}

const back = () => announceMachineReturns(new Set(['m']), []);

test('a failed read is tried again soon, then ever later, and a good one returns to the interval', async () => {
  const { stop } = start();
  for (const waitMs of [POLL_RETRY_MS, 2 * POLL_RETRY_MS]) {
    await reads.fail(reads.calls.length - 1, new Error('away'));
    const before = reads.calls.length;
    clock.pass(waitMs - 1);
    expect(reads.calls).toHaveLength(before);
    clock.pass(1);
    expect(reads.calls).toHaveLength(before + 1);
  }
  await reads.answer(2, undefined);
  clock.pass(EVERY_MS - 1);
  expect(reads.calls).toHaveLength(3);
  clock.pass(1);
  expect(reads.calls).toHaveLength(4);
  stop();
  await reads.fail(3, new Error('away'));
  hint();
  clock.pass(EVERY_MS);
});

test.each([
  ['a hint during a read', () => hint(), 'answer', 2],
  ['the return during a read that succeeds', back, 'answer', 1],
  ['the return during a read that fails', back, 'fail', 2],
] as const)('%s', async (_what, happens, outcome, expected) => {
  start();
  happens();
  clock.pass(0);
  expect(reads.calls).toHaveLength(1);
  await (outcome === 'answer' ? reads.answer(0, undefined) : reads.fail(0, new Error('away')));
  clock.pass(0);
  expect(reads.calls).toHaveLength(expected);
});

test('the first appearance of the machine causes a read only after a failure', async () => {
  start();
  const learn = () => {
    announceMachineReturns(new Set(['m']), [], true);
    clock.pass(0);
  };
  await reads.fail(0, new Error('away'));
  learn();
  expect(reads.calls).toHaveLength(2);
  await reads.answer(1, undefined);
  learn();
  expect(reads.calls).toHaveLength(2);
});

test('hints settle, and their reads keep their distance', async () => {
  start({ settleMs: 100, spacingMs: 3_000 });
  await reads.answer(0, undefined);
  clock.pass(2_000);
  hint();
  hint();
  clock.pass(999);
  expect(reads.calls).toHaveLength(1);
  clock.pass(1);
  expect(reads.calls).toHaveLength(2);
});
