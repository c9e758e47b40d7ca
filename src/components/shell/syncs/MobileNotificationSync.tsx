/** Asks for the right to notify, and opens what the user taps. */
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

/** It outlives the component: the system tells the response that started the app again to every later mount. */
const handledResponses = new Set<string>();

export function MobileNotificationSync() {
  const openTap = usePushOpen();
  useEffect(askForPermission, []);
  useEffect(() => hearResponses(openTap), [openTap]);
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

function hearResponses(openTap: (data: unknown) => void): () => void {
  let mounted = true;
  const hear = (response: NotificationResponse | null) => {
    // An answer that was typed into the notification is sent without opening anything.
    if (!mounted || !response || response.actionId === WOBBA_REPLY_ACTION_REPLY) return;
    const key = pushResponseKey(response.notificationId, response.actionId, response.data);
    if (handledResponses.has(key)) return;
    handledResponses.add(key);
    openTap(response.data);
  };
  // When the system can't tell, the app starts as it does without a notification.
  getLastNotificationResponse().then(hear, () => {});
  const stop = onNotificationResponse(hear);
  return () => {
    mounted = false;
    stop();
  };
}
