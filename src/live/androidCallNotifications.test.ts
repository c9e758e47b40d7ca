/*
 * Checks what the notifications of a ringing and a running call hand to a mocked notification kit,
 * and in which order. The module under test keeps its channels from one test to the next, so
 * whether they are created depends on the language and on earlier failures.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { isRecordingAllowed } from '@/platform/audioCapture';
import type { CallNotification } from '@/platform/callNotificationKit';
import { setCurrentLanguage, t } from '@/text';
import {
  clearAndroidIncoming,
  clearAndroidOngoing,
  showAndroidIncoming,
  showAndroidOngoing,
} from './androidCallNotifications';

/**
 * `vi.mock` factories are moved above the imports, so the kit they return is hoisted too.
 */
const kit = vi.hoisted(() => ({
  createChannel: vi.fn(async () => {}),
  display: vi.fn(async (_notification: CallNotification) => {}),
  cancel: vi.fn(async () => {}),
  stopForegroundService: vi.fn(async () => {}),
}));
vi.mock('@/platform/callNotificationKit', () => ({ loadNotifyKit: () => kit }));
vi.mock('@/platform/audioCapture', () => ({ isRecordingAllowed: vi.fn() }));

const CALL = {
  callUuid: 'a',
  callerName: '',
  contactId: 'ada',
  machineId: null,
  reportId: null,
  reason: null,
  sentAt: 0,
};
const shown = () => kit.display.mock.lastCall?.[0];

beforeEach(() => {
  vi.clearAllMocks();
  vi.mocked(isRecordingAllowed).mockResolvedValue(true);
});

test('a ringing call shows who calls, for as long as it rings', async () => {
  await showAndroidIncoming(CALL, 5);
  // Without a `reason` the body falls back to the invitation, and 5 seconds become 5000
  // milliseconds.
  expect(shown()).toMatchObject({
    title: t('i18nLive.incomingName', { name: t('i18nFinal.incomingSecretary') }),
    body: t('i18nLive.inviteNotification'),
    data: { callUuid: 'a' },
    ringing: { timeoutMs: 5000 },
  });
  // The time is already over: -3000 lies below the minimum, so it rings for 1000 milliseconds.
  await showAndroidIncoming(CALL, -3);
  expect(shown()?.ringing?.timeoutMs).toBe(1000);
});

test('the channels are named again in another language, and tried again after a failure', async () => {
  await showAndroidIncoming(CALL, 5);
  kit.createChannel.mockClear().mockRejectedValueOnce(new Error('Busy'));
  setCurrentLanguage('de');
  await showAndroidIncoming(CALL, 5);
  await showAndroidIncoming(CALL, 5);
  await showAndroidIncoming(CALL, 5);
  // Two channels are created each time. The first show fails on one and forgets both, the second
  // creates them again, and the third reuses them: 2 + 2 + 0 = 4.
  expect(kit.createChannel).toHaveBeenCalledTimes(4);
  setCurrentLanguage('en');
});

test('a running call keeps the microphone only with the permission for it', async () => {
  await showAndroidOngoing('Ada', null);
  expect(shown()).toMatchObject({ body: t('i18nLive.connecting'), keepsMicrophone: true });
  expect(shown()).not.toHaveProperty('countsFrom');
  // A permission that cannot be determined counts as refused, and the notification is still shown.
  vi.mocked(isRecordingAllowed).mockRejectedValue(new Error('Unknown'));
  await showAndroidOngoing('Ada', 7);
  expect(shown()).toMatchObject({ body: t('i18nLive.returnCall'), keepsMicrophone: false, countsFrom: 7 });
});

test('a call that ends while its notification is still on its way leaves none behind', async () => {
  const order: string[] = [];
  kit.display.mockImplementation(async ({ id }) => void order.push(`show ${id}`));
  // The mock is typed without parameters, so the id is read through a rest parameter.
  kit.cancel.mockImplementation(async (...[id]: string[]) => void order.push(`remove ${id}`));
  // All four start at once. The lock runs them in the order of these calls, so each removal waits
  // for its notification, even while that one still awaits channels or the permission.
  await Promise.all([
    showAndroidIncoming(CALL, 5),
    clearAndroidIncoming('a'),
    showAndroidOngoing('Ada', null),
    clearAndroidOngoing(),
  ]);
  expect(order).toEqual([
    'show live-call-a',
    'remove live-call-a',
    'show live-call-ongoing',
    'remove live-call-ongoing',
  ]);
});
