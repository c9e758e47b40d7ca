import { getExpoPushTokenAsync, unregisterForNotificationsAsync } from 'expo-notifications';
import { buildSetting } from '@/config/buildSettings';
import { frontendLog } from '@/utils/tauri';
import { getNotificationPermission, requestNotificationPermission } from './notifications';

/** Asks the user's permission first; null without it. */
export async function readPushToken(): Promise<string | null> {
  const previous = await getNotificationPermission();
  const permission = previous === 'granted' ? previous : await requestNotificationPermission();
  frontendLog(`Notification permission: was ${previous}, is ${permission}`, 'debug');
  if (permission !== 'granted') return null;
  const { data } = await getExpoPushTokenAsync({ projectId: buildSetting('NORVO_PUSH_PROJECT_ID') });
  return data;
}

export async function forgetPushToken(): Promise<void> {
  await unregisterForNotificationsAsync();
}
