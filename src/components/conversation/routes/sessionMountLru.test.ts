/*
 * Checks which screens stay mounted as the focus moves, and how often subscribers hear of it.
 */
import { expect, test, vi } from 'vitest';
import { SessionMountLru } from './sessionMountLru';

test('the three most recently focused screens keep their pages, and one that closes makes room', () => {
  const lru = new SessionMountLru();
  const changed = vi.fn();
  lru.subscribe(changed);
  const mounted = () => ['a', 'b', 'c', 'd'].filter((key) => lru.isMounted(key)).join('');
  for (const key of ['a', 'b', 'c']) lru.focus(key);
  expect(mounted()).toBe('abcd');
  lru.focus('d');
  expect(mounted()).toBe('bcd');
  lru.focus('a');
  expect(mounted()).toBe('acd');
  lru.remove('d');
  expect(mounted()).toBe('abcd');

  // Five focus changes and one removal. Focusing 'a', already in front, and removing 'd', already
  // gone, add none.
  expect(changed).toHaveBeenCalledTimes(6);
  lru.focus('a');
  lru.remove('d');
  expect(changed).toHaveBeenCalledTimes(6);
});
