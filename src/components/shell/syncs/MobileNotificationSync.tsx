/** Asks for the permission to show notifications, and opens those that the user taps. */
import { useEffect } from 'react';
import { WOBBA_REPLY_ACTION_REPLY } from '@/companion/wobbaReply';
import {
  askForNotifications,
  getLastNotificationResponse,
  type NotificationResponse,
  onNotificationResponse,
} from '@/platform/notifications';
import { pushResponseKey } from '@/sync/personas/pushOpen';
import { takeResponse } from '@/sync/settings/handledResponses';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { usePushOpen } from '../pushOpen/usePushOpen';

export function MobileNotificationSync() {
  const openTap = usePushOpen();
  useEffect(askForPermission, []);
  useEffect(() => listenForResponses(openTap), [openTap]);
  return null;
}

function askForPermission(): void {
  askForNotifications().catch((error) =>
    frontendLog(`[MobileNotificationSync] permission request failed: ${errorText(error)}`, 'warn'),
  );
}

function listenForResponses(openTap: (data: unknown) => void): () => void {
  let mounted = true;
  const handle = (response: NotificationResponse | null) => {
    // A reply typed into the notification is sent without opening anything.
    if (!mounted || !response || response.actionId === WOBBA_REPLY_ACTION_REPLY) return;
    const { notificationId, actionId, data } = response;
    if (takeResponse(pushResponseKey(notificationId, actionId, data))) openTap(data);
  };
  // If this fails, the app starts as it does without a notification.
  getLastNotificationResponse().then(handle, () => {});
  const stop = onNotificationResponse(handle);
  return () => {
    mounted = false;
    stop();
  };
}
