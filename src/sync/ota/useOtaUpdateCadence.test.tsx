// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { useOtaUpdateCadence } from './useOtaUpdateCadence';

/**
 * `vi.mock` factories are hoisted above ordinary constants, so what they use must be created with
 * `vi.hoisted`.
 */
const device = vi.hoisted(() => ({ setActive: (_active: boolean) => {}, unwatch: vi.fn() }));
const check = vi.hoisted(() => vi.fn(async (_options?: { force?: boolean }) => false));

vi.mock('./otaUpdates', () => ({ otaEnabled: true, checkForOtaUpdate: check }));
vi.mock('@/platform/appState', () => ({
  isAppActive: () => true,
  watchAppState: (listener: (active: boolean) => void) => {
    device.setActive = listener;
    return device.unwatch;
  },
}));

afterEach(() => vi.useRealTimers());

test('the app looks for updates soon after its start, every five minutes in use, and on each return', () => {
  vi.useFakeTimers();
  const { unmount } = drawHook(useOtaUpdateCadence);
  const checksWithin = (ms: number) => {
    check.mockClear();
    vi.advanceTimersByTime(ms);
    return check.mock.calls.length;
  };
  // Both timers start on mounting: the first check comes at 2,000 ms, and the interval fires at
  // 1,999 + 1 + 297,999 + 1 = 300,000 ms.
  expect([checksWithin(1_999), checksWithin(1), checksWithin(297_999), checksWithin(1)]).toEqual([
    0, 1, 0, 1,
  ]);
  device.setActive(false);
  expect(checksWithin(600_000)).toBe(0);
  device.setActive(true);
  // No `force` is passed on a return, so the minute's spacing applies to it.
  expect(check.mock.lastCall).toEqual([]);
  // Being reported active twice must not add a second interval, or two checks would follow within
  // five minutes.
  device.setActive(true);
  expect(checksWithin(300_000)).toBe(1);
  unmount();
  expect(checksWithin(600_000)).toBe(0);
  expect(device.unwatch).toHaveBeenCalledTimes(1);
});
