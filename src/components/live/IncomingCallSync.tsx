/** Brings incoming calls to the user wherever they are announced, and keeps the phone's notifications of calls up to date. */
import { router } from 'expo-router';
import { useEffect } from 'react';
import {
  callNotificationKit,
  clearAndroidIncoming,
  clearAndroidOngoing,
  showAndroidIncoming,
  showAndroidOngoing,
} from '@/live/androidCallNotifications';
import { ringEndsAt } from '@/live/incomingCall';
import { handleAndroidPress, handleResponse, setUpIncomingCallNotices } from '@/live/incomingCallNotices';
import { ringForPush } from '@/live/incomingCalls';
import { useActiveCallValue } from '@/live/useActiveCall';
import { useIncomingCall } from '@/live/useIncomingCall';
import { setOverLockScreen, setProximity } from '@/platform/callScreen';
import {
  getLastNotificationResponse,
  type NotificationResponse,
  onNotificationReceived,
  onNotificationResponse,
} from '@/platform/notifications';
import { useLanguage } from '@/text';

export function IncomingCallSync() {
  const language = useLanguage();
  const ringing = useIncomingCall();
  const name = useActiveCallValue((call) => call?.contact.name);
  const startedAt = useActiveCallValue((call) => call?.startedAt ?? null);
  const isAtEar = useActiveCallValue((call) => call?.route === 'earpiece');

  useEffect(listenForNotifications, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the texts follow the language
  useEffect(setUpIncomingCallNotices, [language]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the texts follow the language
  useEffect(() => {
    if (!ringing) return;
    void showAndroidIncoming(ringing, Math.ceil((ringEndsAt(ringing) - Date.now()) / 1000));
    setOverLockScreen(true);
    return () => {
      void clearAndroidIncoming(ringing.callUuid);
      setOverLockScreen(false);
    };
  }, [ringing, language]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the texts follow the language
  useEffect(() => {
    if (name !== undefined) void showAndroidOngoing(name, startedAt);
  }, [name, startedAt, language]);
  // Kept apart from the effect above, because an update must not end the service that keeps the call going.
  useEffect(() => {
    if (name !== undefined) return () => void clearAndroidOngoing();
  }, [name]);

  useEffect(() => {
    if (!isAtEar) return;
    setProximity(true);
    return () => setProximity(false);
  }, [isAtEar]);

  return null;
}

function listenForNotifications(): () => void {
  let isMounted = true;
  const handle = (response: NotificationResponse | null) => {
    if (isMounted && response) handleResponse(response, (href) => router.push(href));
  };
  const kit = callNotificationKit();
  // If the system can't say, the app starts as it does without a notification.
  getLastNotificationResponse().then(handle, () => {});
  kit?.initialPress().then(
    (press) => isMounted && press && handleAndroidPress(press.id, press.data),
    () => {},
  );
  const stops = [
    onNotificationReceived(ringForPush),
    onNotificationResponse(handle),
    kit?.onPress(({ id, data }) => handleAndroidPress(id, data)),
  ];
  return () => {
    isMounted = false;
    for (const stop of stops) stop?.();
  };
}
