/** Asks for the permission to show notifications, and opens those that the user taps. */
import { useEffect } from 'react';
import { WOBBA_REPLY_ACTION_REPLY } from '@/companion/wobbaReply';
import {
  getLastNotificationResponse,
  getNotificationPermission,
  type NotificationResponse,
  onNotificationResponse,
  requestNotificationPermission,
} from '@/platform/notifications';
import { pushResponseKey } from '@/sync/personas/pushOpen';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { usePushOpen } from '../pushOpen/usePushOpen';

/** This outlives the component, since the system reports the response that started the app to every later mount too. */
const handledResponses = new Set<string>();

export function MobileNotificationSync() {
  const openTap = usePushOpen();
  useEffect(askForPermission, []);
  useEffect(() => listenForResponses(openTap), [openTap]);
  return null;
}

function askForPermission(): () => void {
  let mounted = true;
  getNotificationPermission()
    .then((permission) => (mounted && permission !== 'granted' ? requestNotificationPermission() : null))
    .catch((error) =>
      frontendLog(`[MobileNotificationSync] permission request failed: ${errorText(error)}`, 'warn'),
    );
  return () => {
    mounted = false;
  };
}

function listenForResponses(openTap: (data: unknown) => void): () => void {
  let mounted = true;
  const handle = (response: NotificationResponse | null) => {
    // A reply typed into the notification is sent without opening anything.
    if (!mounted || !response || response.actionId === WOBBA_REPLY_ACTION_REPLY) return;
    const key = pushResponseKey(response.notificationId, response.actionId, response.data);
    if (handledResponses.has(key)) return;
    handledResponses.add(key);
    openTap(response.data);
  };
  // If this fails, the app starts as it does without a notification.
  getLastNotificationResponse().then(handle, () => {});
  const stop = onNotificationResponse(handle);
  return () => {
    mounted = false;
    stop();
  };
}
