/*
 * Holds `AsyncLock` to its order with three overlapping tasks, of which the first fails only after
 * the test lets it finish.
 */
import { expect, test } from 'vitest';
import { AsyncLock } from './AsyncLock';

test('tasks run one after another, in the order of their calls, past a failure', async () => {
  const lock = new AsyncLock();
  const trace: string[] = [];
  let finishFirst = () => {};
  const first = lock.inLock(async () => {
    trace.push('first begins');
    await new Promise<void>((resolve) => {
      finishFirst = resolve;
    });
    trace.push('first ends');
    throw new Error('broken');
  });
  const second = lock.inLock(async () => trace.push('second'));
  const third = lock.inLock(() => 'result');

  // One turn of the microtask queue is enough for the first task to begin, since it waits behind a
  // promise that is already resolved.
  await Promise.resolve();
  expect(trace).toEqual(['first begins']);
  finishFirst();
  await expect(first).rejects.toThrow('broken');
  await second;
  expect(trace).toEqual(['first begins', 'first ends', 'second']);
  await expect(third).resolves.toBe('result');
});
