import { expect, test, vi } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { type CardSyncReason, createCardSyncRegistry } from './cardSyncRegistry';

const settle = () => new Promise((done) => setImmediate(done));

test('holders share one load at a time, focus is throttled, and the last release aborts', async () => {
  const loads: { signal: AbortSignal; finish: () => void }[] = [];
  const endWatch = vi.fn();
  let reload = (_reason: CardSyncReason) => {};
  const clock = manualClock();
  const registry = createCardSyncRegistry({
    load: (_machineId, signal) => new Promise((finish) => loads.push({ signal, finish })),
    watch: (_machineId, given) => {
      reload = given;
      return endWatch;
    },
    clock,
  });
  const loadsAfter = async (step: () => void) => {
    step();
    await settle();
    clock.pass(0);
    return loads.length;
  };

  const [first, second] = [registry.retain('m1'), registry.retain('m1')];
  expect(await loadsAfter(() => reload('must'))).toBe(1);
  reload('must');
  expect(await loadsAfter(() => registry.refresh('m1'))).toBe(1);
  expect(await loadsAfter(() => loads[0]?.finish())).toBe(2);
  expect(await loadsAfter(() => loads[1]?.finish())).toBe(2);

  clock.pass(59_999);
  expect(await loadsAfter(() => reload('focus'))).toBe(2);
  clock.pass(1);
  expect(await loadsAfter(() => reload('focus'))).toBe(3);

  first();
  first();
  expect(loads[2]?.signal.aborted).toBe(false);
  second();
  expect(loads[2]?.signal.aborted).toBe(true);
  expect(endWatch).toHaveBeenCalledOnce();
});
