// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import type { NotificationResponse } from '@/platform/notifications';
import { drawHook } from '@/utils/drawHook.fixture';
import { MobileNotificationSync } from './MobileNotificationSync';

/**
 * The same tap comes in two ways, as the last response and through the listener, as when a tap
 * launches the app.
 */
const LAUNCH = { notificationId: '1', actionId: 'default', data: { sessionId: 'launch' } };
/**
 * Stands for the platform's subscriptions. Its size shows at the end whether each unmount has
 * removed its listener.
 */
const listeners = new Set<(response: NotificationResponse) => void>();
const openTap = vi.fn();

vi.mock('../pushOpen/usePushOpen', () => ({ usePushOpen: () => openTap }));
vi.mock('@/platform/notifications', () => ({
  askForNotifications: async () => 'granted',
  getLastNotificationResponse: async () => LAUNCH,
  onNotificationResponse: (listener: (response: NotificationResponse) => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
}));

test('each tap opens once, even if it is reported again or the layout remounts, and a typed reply opens nothing', async () => {
  // The second round mounts the component anew, so what has been handled must be remembered
  // outside it. LAUNCH is reported four times in all, twice in each round, and may open once.
  // Notification '3' has the same id in both rounds but other data, and must open both times.
  for (const sessionId of ['first', 'second']) {
    const { unmount } = drawHook(MobileNotificationSync);
    // An async `act` lets the promise of the last response settle before `unmount`, after which
    // the component ignores responses.
    await act(async () => {
      for (const listener of listeners) {
        listener(LAUNCH);
        listener({ notificationId: '2', actionId: 'reply', data: { sessionId: 'answered' } });
        listener({ notificationId: '3', actionId: 'default', data: { sessionId } });
      }
    });
    unmount();
  }
  expect(openTap.mock.calls.map(([data]) => data.sessionId)).toEqual(['launch', 'first', 'second']);
  expect(listeners.size).toBe(0);
});
