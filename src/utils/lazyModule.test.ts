/*
 * Follows callbacks through a failed import and a second, successful one, both settled by hand,
 * and reads their order from the array that plays the module.
 */
import { expect, test } from 'vitest';
import { requestsByHand } from '@/sync/transcript/windowSync/requestsByHand.fixture';
import { lazyModule } from './lazyModule';

test('events wait for the module, even over a failed load, and reach it in order', async () => {
  const imports = requestsByHand<[], string[]>();
  const calls = lazyModule('calls', imports.ask);
  const emit = (event: string) => calls.whenLoaded((events) => events.push(event));

  emit('rings');
  const failed = calls.load();
  imports.next().fail();
  await expect(failed).rejects.toThrow();
  expect(calls.loaded()).toBeNull();

  // "ended" is queued while the queue is being emptied and `loaded()` is still null, so it lands
  // behind "answered". The throw after it must not stop the rest.
  calls.whenLoaded(() => {
    emit('ended');
    throw new Error('broken');
  });
  emit('answered');
  imports.next().answer([]);
  expect(await calls.load()).toEqual(['rings', 'answered', 'ended']);

  emit('rings again');
  expect(calls.loaded()?.at(-1)).toBe('rings again');
});
