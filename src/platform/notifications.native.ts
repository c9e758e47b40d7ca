import * as Notifications from 'expo-notifications';
import { Platform } from 'react-native';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { openKeyValueStore } from './keyValueStore';
import type {
  NotificationAction,
  NotificationChannel,
  NotificationData,
  NotificationPermission,
  NotificationPresentation,
  NotificationResponse,
} from './notifications';

export type {
  NotificationAction,
  NotificationChannel,
  NotificationData,
  NotificationPermission,
  NotificationPresentation,
  NotificationResponse,
};

const RESPONSE_TASK = 'notification-responses';

export function setNotificationPresentation(
  rule: (data: NotificationData) => NotificationPresentation,
): void {
  Notifications.setNotificationHandler({
    handleNotification: async (notification) => {
      const { banner, sound, badge, list } = rule(dataOf(notification));
      return {
        shouldShowBanner: banner,
        shouldPlaySound: sound,
        shouldSetBadge: badge,
        shouldShowList: list,
      };
    },
  });
}

export async function createNotificationChannel(channel: NotificationChannel): Promise<void> {
  if (Platform.OS !== 'android') return;
  await Notifications.setNotificationChannelAsync(channel.id, {
    name: channel.name,
    importance: Notifications.AndroidImportance.MAX,
    vibrationPattern: channel.vibrationPatternMs,
    lightColor: channel.lightColor,
    ...(channel.sound && { sound: channel.sound }),
    ...(channel.isCall && {
      bypassDnd: true,
      lockscreenVisibility: Notifications.AndroidNotificationVisibility.PUBLIC,
    }),
  });
}

export async function setNotificationCategory(id: string, actions: NotificationAction[]): Promise<void> {
  await Notifications.setNotificationCategoryAsync(
    id,
    actions.map(({ id: identifier, title: buttonTitle, opensApp, isDestructive, textInput }) => ({
      identifier,
      buttonTitle,
      ...(textInput && {
        textInput: { submitButtonTitle: textInput.sendTitle, placeholder: textInput.placeholder },
      }),
      options: { opensAppToForeground: opensApp, isDestructive },
    })),
  );
}

export async function dismissAllNotifications(): Promise<void> {
  await Notifications.dismissAllNotificationsAsync();
}

/** Android would put the question again for each request that waits when it is answered. */
const questions = new InflightDedupe<NotificationPermission>();
/** Android 13 says "denied" before the first question as well. The permission outlives a sign-out, and so does this record. */
const answered = openKeyValueStore('notification-question');
const ANSWERED_KEY = 'answered';

export function askForNotifications(): Promise<NotificationPermission> {
  return questions.run('', async () => {
    const { status, canAskAgain } = await Notifications.getPermissionsAsync();
    const isNew = Platform.OS === 'android' && canAskAgain && !answered.getString(ANSWERED_KEY);
    if (status === 'granted' || (status === 'denied' && !isNew)) return status;
    const answer = await Notifications.requestPermissionsAsync();
    answered.set(ANSWERED_KEY, 'yes');
    return answer.status;
  });
}

export function onNotificationReceived(listener: (data: NotificationData) => void): () => void {
  const subscription = Notifications.addNotificationReceivedListener((arrived) => listener(dataOf(arrived)));
  return () => subscription.remove();
}

export async function getLastNotificationResponse(): Promise<NotificationResponse | null> {
  const response = Notifications.getLastNotificationResponse();
  return response && readResponse(response);
}

export async function startAppForResponses(finish: () => Promise<void>): Promise<void> {
  if (Platform.OS !== 'android') return;
  const { defineTask } = await import('expo-task-manager');
  defineTask(RESPONSE_TASK, finish);
  await Notifications.registerTaskAsync(RESPONSE_TASK);
}

export function onNotificationResponse(listener: (response: NotificationResponse) => void): () => void {
  const subscription = Notifications.addNotificationResponseReceivedListener((response) =>
    listener(readResponse(response)),
  );
  return () => subscription.remove();
}

function readResponse({
  notification,
  actionIdentifier,
  userText,
}: Notifications.NotificationResponse): NotificationResponse {
  return {
    notificationId: `${notification.request.identifier}@${notification.date}`,
    actionId: actionIdentifier,
    data: dataOf(notification),
    userText,
  };
}

function dataOf({ request }: Notifications.Notification): NotificationData {
  return request.content.data ?? {};
}
