/** Android's notifications of a ringing and of a running call. Where there are none, all this does nothing. */
import { isRecordingAllowed } from '@/platform/audioCapture';
import { type CallNotificationKit, loadNotifyKit } from '@/platform/callNotificationKit';
import { getCurrentLanguage, t } from '@/text';
import { AsyncLock } from '@/utils/AsyncLock';
import { INCOMING_CALL_CATEGORY, type IncomingCall, shownCaller } from './incomingCall';

const RING_CHANNEL = 'live-call-ring';
const ONGOING_CHANNEL = 'live-call-ongoing';
const ONGOING_ID = 'live-call-ongoing';
const RINGTONE = 'ringtone';
const SMALL_ICON = 'notification_icon';
const MIN_RING_MS = 1000;

export const ACTION_ANSWER = 'answer';
export const ACTION_DECLINE = 'decline';
export const ACTION_HANGUP = 'hangup';
/** Opens the app, which shows the call by itself. */
const PRESS_OPEN = 'default';

/**
 * Showing a notification takes several steps. Without this lock, one that is removed meanwhile would appear afterwards
 * and stay.
 */
const inOrder = new AsyncLock();
let kit: CallNotificationKit | null = null;
let channels: { language: string; creation: Promise<unknown> } | null = null;

export function callNotificationKit(): CallNotificationKit | null {
  kit ??= loadNotifyKit();
  return kit;
}

const ringNotificationId = (callUuid: string) => `live-call-${callUuid}`;

/** Creates the channels again after a change of language, which their names follow. */
export async function ensureAndroidCallChannels(): Promise<void> {
  const notifyKit = callNotificationKit();
  if (!notifyKit) return;
  const language = getCurrentLanguage();
  if (channels?.language !== language) channels = { language, creation: createChannels(notifyKit) };
  const current = channels;
  try {
    await current.creation;
  } catch {
    // The next call tries again.
    if (channels === current) channels = null;
  }
}

export async function showAndroidIncoming(
  { callUuid, callerName, reason }: IncomingCall,
  secondsLeft: number,
): Promise<void> {
  await withChannels((notifyKit) =>
    notifyKit.display({
      id: ringNotificationId(callUuid),
      channelId: RING_CHANNEL,
      title: t('i18nLive.incomingName', { name: shownCaller(callerName) }),
      body: reason ?? t('i18nLive.inviteNotification'),
      smallIcon: SMALL_ICON,
      data: { type: INCOMING_CALL_CATEGORY, callUuid },
      pressId: PRESS_OPEN,
      ringing: { sound: RINGTONE, timeoutMs: Math.max(MIN_RING_MS, secondsLeft * 1000) },
      buttons: [
        { title: t('i18nLive.decline'), pressId: ACTION_DECLINE, opensApp: false },
        { title: t('i18nLive.answer'), pressId: ACTION_ANSWER, opensApp: true },
      ],
    }),
  );
}

export async function clearAndroidIncoming(callUuid: string): Promise<void> {
  await withKit((notifyKit) => notifyKit.cancel(ringNotificationId(callUuid)));
}

/** Also keeps the app going in the background, where it may use the microphone. */
export async function showAndroidOngoing(callerName: string, startedAt: number | null): Promise<void> {
  await withChannels(async (notifyKit) =>
    notifyKit.display({
      id: ONGOING_ID,
      channelId: ONGOING_CHANNEL,
      title: t('i18nLive.ongoingName', { name: shownCaller(callerName) }),
      body: t(startedAt === null ? 'i18nLive.connecting' : 'i18nLive.returnCall'),
      smallIcon: SMALL_ICON,
      pressId: PRESS_OPEN,
      buttons: [{ title: t('i18nLive.hangup'), pressId: ACTION_HANGUP, opensApp: false }],
      alertsOnce: true,
      // Android ends an app that starts such a service without the permission.
      keepsMicrophone: await isRecordingAllowed().catch(() => false),
      ...(startedAt !== null && { countsFrom: startedAt }),
    }),
  );
}

export async function clearAndroidOngoing(): Promise<void> {
  await withKit((notifyKit) => notifyKit.stopForegroundService());
  await withKit((notifyKit) => notifyKit.cancel(ONGOING_ID));
}

/** The service's task never ends by itself: `clearAndroidOngoing` stops it. */
export function registerAndroidCallService(): void {
  callNotificationKit()?.registerForegroundService(() => new Promise(() => {}));
}

/** Ignores failures, since no call should fail because of its notification. */
async function withKit(use: (notifyKit: CallNotificationKit) => Promise<void>): Promise<void> {
  const notifyKit = callNotificationKit();
  if (notifyKit) await inOrder.inLock(() => use(notifyKit)).catch(() => {});
}

function withChannels(use: (notifyKit: CallNotificationKit) => Promise<void>): Promise<void> {
  return withKit(async (notifyKit) => {
    await ensureAndroidCallChannels();
    await use(notifyKit);
  });
}

function createChannels(notifyKit: CallNotificationKit): Promise<unknown> {
  return Promise.all([
    notifyKit.createChannel({
      id: RING_CHANNEL,
      name: t('i18nLive.incoming'),
      importance: 'high',
      sound: RINGTONE,
      vibrationPatternMs: [300, 800, 400, 800],
      bypassesDoNotDisturb: true,
    }),
    notifyKit.createChannel({ id: ONGOING_CHANNEL, name: t('i18nLive.ongoing'), importance: 'low' }),
  ]);
}
