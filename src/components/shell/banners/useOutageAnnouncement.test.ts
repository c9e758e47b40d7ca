// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { create } from 'zustand';
import { drawHook } from '@/utils/drawHook.fixture';
import { useOutageAnnouncement } from './useOutageAnnouncement';

/**
 * Collects the announced texts in order, so that the expectations can compare the whole history
 * and notice a repeated announcement.
 */
const announced = vi.hoisted(() => [] as string[]);
vi.mock('@/platform/announce', () => ({ announce: (words: string) => announced.push(words) }));

afterEach(() => vi.useRealTimers());

test('a connection that comes and goes is announced as lost once, and once it lasts as back', () => {
  vi.useFakeTimers();
  const useState = create(() => ({ isLost: false }));
  drawHook(() => useOutageAnnouncement(useState().isLost ? { authExpired: false } : undefined));
  const become = (isLost: boolean, forMs: number) => {
    // A separate act lets the effect run and set its timer before the clock moves on.
    act(() => useState.setState({ isLost }));
    act(() => vi.advanceTimersByTime(forMs));
  };

  // One second is less than the hook's 4000 ms, so the cleanup clears the timer before anything is
  // said.
  become(true, 1000);
  become(false, 60_000);
  expect(announced).toEqual([]);

  become(true, 60_000);
  // The timer for being back is cleared after 1000 ms. The last announced state is still the loss,
  // so the next outage sets no timer.
  become(false, 1000);
  become(true, 60_000);
  expect(announced).toEqual(['Connection to the server lost']);
  become(false, 60_000);
  expect(announced).toEqual(['Connection to the server lost', 'connected']);
});
