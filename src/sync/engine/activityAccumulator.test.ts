/*
 * Drives the accumulator with a clock moved by hand and checks whether an update is emitted at
 * once, after the debounce of 2000 ms, or after the 3000 ms that the end of a turn must last.
 * Emitted batches are recorded in order, so the tests count them or read their thinking flags.
 */
import { expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { type ActivityUpdate, ActivityUpdateAccumulator } from './activityAccumulator';

function accumulator() {
  const clock = manualClock();
  const batches: ActivityUpdate[][] = [];
  const updates = new ActivityUpdateAccumulator((batch) => batches.push([...batch.values()]), 2000, clock);
  const add = (change: Partial<ActivityUpdate> = {}) =>
    updates.addUpdate({ type: 'activity', id: 'a', active: true, activeAt: 0, thinking: false, ...change });
  return {
    updates: updates,
    clock,
    add,
    batches,
    shown: () => batches.flat().map(({ thinking }) => thinking),
  };
}

test('heartbeats that bring nothing new are batched', () => {
  const { clock, add, batches } = accumulator();
  add();
  expect(batches).toHaveLength(1);
  add({ activeAt: 1000 });
  clock.pass(1500);
  // Exactly 60,000 ms newer than the emitted heartbeat is not yet a jump, so this one waits too.
  // It doesn't restart the debounce, which ends 2000 ms after the first pending heartbeat: 1500 +
  // 500.
  add({ activeAt: 60_000 });
  expect(batches).toHaveLength(1);
  clock.pass(500);
  expect(batches[1]).toMatchObject([{ activeAt: 60_000 }]);
  clock.pass(10_000);
  expect(batches).toHaveLength(2);
});

test.each<[string, Partial<ActivityUpdate>]>([
  ['a change of presence', { active: false }],
  ['a turn', { thinking: true }],
  ['another status', { thinkingStatus: 'compressing' }],
  ['another number of background runs', { backgroundRunCount: 2 }],
  ['a long silence', { activeAt: 60_001 }],
])('%s is emitted at once, together with everything pending', (_name, change) => {
  const { add, batches } = accumulator();
  add({ backgroundRunCount: 1 });
  add({ id: 'b' });
  add({ id: 'b', activeAt: 5 });
  add({ activeAt: 5 });
  expect(batches).toHaveLength(2);
  add(change);
  // Session b became pending before a, and replacing a's update keeps its place in the map, so b
  // comes first.
  expect(batches[2]).toMatchObject([{ id: 'b' }, change]);
});

test('the number of background runs is remembered where heartbeats leave it out', () => {
  const { clock, add, batches } = accumulator();
  add({ backgroundRunCount: 1 });
  add();
  clock.pass(2000);
  // The batch before this one had no count, yet the 1 emitted earlier still stands, so an equal
  // count is no change.
  add({ backgroundRunCount: 1 });
  expect(batches).toHaveLength(2);
});

test('the end of a turn is emitted once it has lasted', () => {
  const { clock, add, shown } = accumulator();
  add({ thinking: true });
  add();
  clock.pass(500);
  // Thinking again cancels the timer begun at 0 ms. The next one begins at 2900 ms and ends at
  // 5900 ms; the second true comes from the debounce at 2500 ms.
  add({ thinking: true });
  clock.pass(2400);
  add();
  clock.pass(2999);
  expect(shown()).toEqual([true, true]);
  // While the timer runs, even a change of presence waits for it and doesn't restart it.
  add({ active: false });
  clock.pass(1);
  expect(shown().at(-1)).toBe(false);
});

test('pending updates can be flushed or cancelled, and a reset also forgets what was emitted', () => {
  const { updates, clock, add, shown } = accumulator();
  add({ thinking: true });
  add();
  updates.flush();
  expect(shown()).toEqual([true, false]);
  add({ activeAt: 5 });
  updates.cancel();
  clock.pass(10_000);
  expect(shown()).toHaveLength(2);
  updates.reset();
  add();
  expect(shown()).toHaveLength(3);
});
