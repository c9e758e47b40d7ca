import { getExpoPushTokenAsync, unregisterForNotificationsAsync } from 'expo-notifications';
import { buildSetting } from '@/config/buildSettings';
import { frontendLog } from '@/utils/tauri';
import { getNotificationPermission, requestNotificationPermission } from './notifications';

/** Asks the user's permission first; null without it. */
export async function readPushToken(): Promise<string | null> {
  const held = await getNotificationPermission();
  const permission = held === 'granted' ? held : await requestNotificationPermission();
  frontendLog(`Notification permission: was ${held}, is ${permission}`, 'debug');
  if (permission !== 'granted') return null;
  const { data } = await getExpoPushTokenAsync({ projectId: buildSetting('NORVO_PUSH_PROJECT_ID') });
  return data;
}

export async function forgetPushToken(): Promise<void> {
  await unregisterForNotificationsAsync();
}
