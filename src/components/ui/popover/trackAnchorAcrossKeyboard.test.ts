/*
 * Runs the tracker on fake timers with a stub keyboard, and records the time of each measurement.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { trackAnchorAcrossKeyboard } from './trackAnchorAcrossKeyboard';

beforeEach(() => {
  // The clock starts at 0, so the recorded times can be read as delays.
  vi.useFakeTimers({ now: 0 });
});
afterEach(() => {
  vi.useRealTimers();
});

test('the anchor is measured until the keyboard has settled, and another event starts again', () => {
  const listeners = new Map<string, () => void>();
  const measuredAt: number[] = [];
  const stop = trackAnchorAcrossKeyboard({
    keyboard: {
      addListener: (event, listener) => {
        listeners.set(event, listener);
        return { remove: () => listeners.delete(event) };
      },
    },
    measure: () => measuredAt.push(Date.now()),
    setTimeout,
    clearTimeout,
  });
  listeners.get('keyboardWillShow')?.();
  vi.advanceTimersByTime(100);
  listeners.get('keyboardDidShow')?.();
  vi.advanceTimersByTime(1000);
  // The second event, at 100, cancels the measurements due at 120, 200, 300 and 420, then starts
  // its own series from 100.
  expect(measuredAt).toEqual([0, 16, 60, 100, 116, 160, 220, 300, 400, 520]);

  // This event leaves timers pending, so the check below proves that `stop` cancels them too.
  listeners.get('keyboardDidHide')?.();
  stop();
  expect([listeners.size, vi.getTimerCount()]).toEqual([0, 0]);
});
