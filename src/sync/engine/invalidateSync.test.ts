import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { InvalidateSync, ValueSync } from './invalidateSync';

/** A step whose runs the test ends by hand. */
function manualStep() {
  const runs: { end: () => void; fail: () => void }[] = [];
  const step = vi.fn(
    () =>
      new Promise<void>((resolve, reject) =>
        runs.push({ end: resolve, fail: () => reject(new Error('no')) }),
      ),
  );
  return { step, runs };
}

const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

test('a run begins after the caller has finished, and requests during it cause one more', async () => {
  const { step, runs } = manualStep();
  const loop = new InvalidateSync(step);
  loop.invalidate();
  loop.invalidate();
  expect(step).not.toHaveBeenCalled();
  await settle();
  expect(step).toHaveBeenCalledTimes(1);

  const covered = vi.fn();
  void loop.invalidateAndAwait().then(covered);
  loop.invalidate();
  runs[0]?.end();
  await settle();
  expect(step).toHaveBeenCalledTimes(2);
  expect(covered).not.toHaveBeenCalled();
  runs[1]?.end();
  await settle();
  expect(covered).toHaveBeenCalled();
  expect(step).toHaveBeenCalledTimes(2);
});

test('a failed run is repeated after growing waits, and at once when another one is requested', async () => {
  const { step, runs } = manualStep();
  const loop = new InvalidateSync(step);
  const fail = async () => {
    runs.at(-1)?.fail();
    await settle();
  };
  const first = loop.invalidateAndAwait();
  await settle();
  await fail();
  await first;

  for (const waitMs of [1_000, 2_000, 4_000, 8_000, 16_000, 30_000, 30_000]) {
    const before = step.mock.calls.length;
    await vi.advanceTimersByTimeAsync(waitMs - 1);
    expect(step).toHaveBeenCalledTimes(before);
    await vi.advanceTimersByTimeAsync(1);
    expect(step).toHaveBeenCalledTimes(before + 1);
    await fail();
  }

  const before = step.mock.calls.length;
  loop.invalidate();
  await settle();
  expect(step).toHaveBeenCalledTimes(before + 1);
  runs.at(-1)?.end();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(step).toHaveBeenCalledTimes(before + 1);
});

test('waiting for the queue ends with the last run, the repeated one included, or with its limit', async () => {
  const { runs, step } = manualStep();
  const loop = new InvalidateSync(step);
  await loop.awaitQueue(8_000);

  const [limited, drained] = [vi.fn(), vi.fn()];
  loop.invalidate();
  void loop.awaitQueue(500).then(limited);
  void loop.awaitQueue(8_000).then(drained);
  await settle();
  runs[0]?.fail();
  await vi.advanceTimersByTimeAsync(500);
  expect(limited).toHaveBeenCalled();
  expect(drained).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(500);
  runs[1]?.end();
  await settle();
  expect(drained).toHaveBeenCalled();
});

test('a stopped loop runs no more and keeps nobody waiting', async () => {
  const { step, runs } = manualStep();
  const loop = new InvalidateSync(step);
  loop.invalidate();
  await settle();
  const next = loop.invalidateAndAwait();
  const queue = loop.awaitQueue(8_000);
  loop.stop();
  await queue;
  runs[0]?.fail();
  await next;
  await loop.invalidateAndAwait();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(step).toHaveBeenCalledTimes(1);
});

test('of the values set during a run only the newest is used, also after a failure', async () => {
  const runs: (() => void)[] = [];
  const seen: string[] = [];
  const sync = new ValueSync<string>((value) => {
    seen.push(value);
    return new Promise((_, reject) => runs.push(() => reject(new Error('no'))));
  });
  for (const value of ['a', 'ab', 'abc']) sync.setValue(value);
  expect(seen).toEqual(['a']);
  runs[0]?.();
  await settle();
  expect(seen).toEqual(['a', 'abc']);
  runs[1]?.();
  await settle();
  sync.setValue('b');
  expect(seen).toEqual(['a', 'abc', 'b']);
});
