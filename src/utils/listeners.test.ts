/*
 * Checks which listeners an event reaches when the set changes around it: during an emit, after a
 * repeated unsubscribe, and with one function subscribed twice. The mocks count the calls, and the
 * log shows that a thrown error was caught.
 */
import { expect, test, vi } from 'vitest';
import { log } from './debugLog';
import { createKeyedListeners, createListeners } from './listeners';

test('a listener that throws is logged and the others are still called; one that subscribes meanwhile waits for the next event', () => {
  const listeners = createListeners<[string]>('door');
  const [later, added] = [vi.fn(), vi.fn()];
  listeners.subscribe(() => {
    // `emit` walks a copy of the subscriptions, so one added during the call misses "knock".
    listeners.subscribe(added);
    throw new Error('jammed');
  });
  listeners.subscribe(later);
  listeners.emit('knock');
  expect(later).toHaveBeenCalledExactlyOnceWith('knock');
  expect(added).not.toHaveBeenCalled();
  expect(log.getLogs().at(-1)).toContain('door listener failed: jammed');
});

test('a key gets only its own events, and unsubscribing twice does not end a later subscription to it', () => {
  const listeners = createKeyedListeners<string, [number]>('row');
  const [gone, remaining] = [vi.fn(), vi.fn()];
  const unsubscribe = listeners.subscribe('a', gone);
  unsubscribe();
  listeners.subscribe('a', remaining);
  // By now the key has a new set with one listener; the stale function must neither empty it nor
  // drop the key.
  unsubscribe();
  listeners.emit('a', 1);
  listeners.emit('b', 2);
  expect(gone).not.toHaveBeenCalled();
  expect(remaining).toHaveBeenCalledExactlyOnceWith(1);
});

test('a function that was subscribed twice is still called after one subscription has ended', () => {
  const listeners = createListeners('door');
  const shared = vi.fn();
  const end = listeners.subscribe(shared);
  listeners.subscribe(shared);
  end();
  // Each subscription has its own object unless `mergesSame` is set, so ending the first one twice
  // leaves the second in place.
  end();
  listeners.emit();
  expect(shared).toHaveBeenCalledOnce();
});
