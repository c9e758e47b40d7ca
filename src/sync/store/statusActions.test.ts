/*
 * Checks on the shared store which times a change of the connection records and how a voice level
 * is clamped.
 */
import { expect, test, vi } from 'vitest';
import { storage } from './storage';

test('the store records since when the connection is up or down', () => {
  // The clock is set to the index of each status in the list, so a recorded time names the step
  // that wrote it: 1 is `connected`, 3 is `error`. Both times must still be null at the start.
  vi.useFakeTimers({ now: 0 });
  const times = (['connecting', 'connected', 'connecting', 'error', 'disconnected'] as const).map(
    (status, second) => {
      vi.setSystemTime(second);
      storage.getState().setSocketStatus(status);
      const { socketStatus, socketLastConnectedAt, socketLastDisconnectedAt } = storage.getState();
      return [socketStatus, socketLastConnectedAt, socketLastDisconnectedAt];
    },
  );
  expect(times).toEqual([
    ['connecting', null, null],
    ['connected', 1, null],
    ['connecting', 1, null],
    ['error', 1, 3],
    ['disconnected', 1, 4],
  ]);
  vi.useRealTimers();
});

test.each([
  [1.7, 1],
  [-2, 0],
  [0.4, 0.4],
])('a voice level of %d is kept as %d', (level, kept) => {
  storage.getState().setRealtimeVoiceLevel(level);
  expect(storage.getState().realtimeVoiceLevel).toBe(kept);
});
