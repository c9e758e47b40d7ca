/** Notifications of incoming calls: what they offer, and what the user pressed on them. */
import {
  createNotificationChannel,
  type NotificationResponse,
  setNotificationCategory,
} from '@/platform/notifications';
import { takeResponse } from '@/sync/settings/handledResponses';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { hangup } from './activeCall';
import {
  ACTION_ANSWER,
  ACTION_DECLINE,
  ACTION_HANGUP,
  callNotificationKit,
  ensureAndroidCallChannels,
  registerAndroidCallService,
} from './androidCallNotifications';
import { INCOMING_CALL_CATEGORY, incomingCallHref, isExpired, parseIncomingPush } from './incomingCall';
import { answerIncoming, declineIncoming, dispatchIncoming, getIncoming } from './incomingCalls';

// As the module loads: Android may start the app for a press alone, and then no component is ever rendered.
registerAndroidCallService();
callNotificationKit()?.onBackgroundPress(async ({ id, data }) => handleAndroidPress(id, data));

/** Call it again after a change of language. */
export function setUpIncomingCallNotices(): void {
  setNotificationCategory(INCOMING_CALL_CATEGORY, [
    { id: ACTION_ANSWER, title: t('i18nLive.answer'), opensApp: true },
    { id: ACTION_DECLINE, title: t('i18nLive.decline'), opensApp: false, isDestructive: true },
  ]).catch((error) => frontendLog(`[incoming-call] category setup failed: ${errorText(error)}`, 'warn'));
  createNotificationChannel({
    id: 'live-call',
    name: t('i18nLive.incoming'),
    sound: 'ringtone.wav',
    vibrationPatternMs: [0, 800, 400, 800, 400, 800],
    isCall: true,
  }).catch(() => {});
  void ensureAndroidCallChannels();
}

/** A press on the server's push notification of a call, or on one of its buttons. */
export function handleResponse(
  { notificationId, actionId, data }: NotificationResponse,
  open: (href: ReturnType<typeof incomingCallHref>) => void,
): void {
  const now = Date.now();
  const call = parseIncomingPush(data, now);
  if (!call) return;
  if (!takeResponse(`${notificationId}|${actionId}|${call.callUuid}`)) return;

  if (actionId === ACTION_DECLINE) {
    declineIncoming(call);
    return;
  }
  try {
    open(incomingCallHref(call));
  } catch (error) {
    frontendLog(`[incoming-call] open main failed: ${errorText(error)}`, 'warn');
  }
  const { callUuid } = call;
  const { handled, ringing } = getIncoming();
  if (handled.includes(callUuid)) return;
  // A call that rings already was announced over the socket, so its age by the clocks doesn't count.
  if (ringing?.callUuid !== callUuid && isExpired(call, now)) dispatchIncoming({ type: 'timeout', callUuid });
  else if (actionId === ACTION_ANSWER) answerIncoming(call);
  else dispatchIncoming({ type: 'ring', call, now });
}

/** A press on one of Android's call notifications. The call may no longer be ringing. */
export function handleAndroidPress(pressId: string, data: Readonly<Record<string, unknown>>): void {
  if (pressId === ACTION_HANGUP) {
    void hangup();
    return;
  }
  const { ringing } = getIncoming();
  if (!ringing || (typeof data.callUuid === 'string' && data.callUuid !== ringing.callUuid)) return;
  if (pressId === ACTION_DECLINE) declineIncoming(ringing);
  else if (pressId === ACTION_ANSWER) answerIncoming(ringing);
}
