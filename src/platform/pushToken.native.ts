/*
 * Gets the Expo push token for the build's project, and ends push by unregistering the device; no
 * copy of the token is kept here.
 */
import { getExpoPushTokenAsync, unregisterForNotificationsAsync } from 'expo-notifications';
import { buildSetting } from '@/config/buildSettings';
import { frontendLog } from '@/utils/tauri';
import { askForNotifications } from './notifications';

/** Null without the user's permission. */
export async function readPushToken(): Promise<string | null> {
  const permission = await askForNotifications();
  frontendLog(`Notification permission: ${permission}`, 'debug');
  if (permission !== 'granted') return null;
  // A failed request rejects, so null stands for a missing permission only.
  const { data } = await getExpoPushTokenAsync({ projectId: buildSetting('NORVO_PUSH_PROJECT_ID') });
  return data;
}

export async function forgetPushToken(): Promise<void> {
  await unregisterForNotificationsAsync();
}
