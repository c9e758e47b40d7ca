import * as Notifications from 'expo-notifications';
import { Platform } from 'react-native';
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

export async function getNotificationPermission(): Promise<NotificationPermission> {
  return (await Notifications.getPermissionsAsync()).status;
}

export async function requestNotificationPermission(): Promise<NotificationPermission> {
  return (await Notifications.requestPermissionsAsync()).status;
}

export function onNotificationReceived(listener: (data: NotificationData) => void): () => void {
  const subscription = Notifications.addNotificationReceivedListener((arrived) => listener(dataOf(arrived)));
  return () => subscription.remove();
}

export async function getLastNotificationResponse(): Promise<NotificationResponse | null> {
  const response = Notifications.getLastNotificationResponse();
  return response && readResponse(response);
}

export function forgetLastNotificationResponse(): void {
  Notifications.clearLastNotificationResponse();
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
    notificationId: notification.request.identifier,
    actionId: actionIdentifier,
    data: dataOf(notification),
    userText,
  };
}

function dataOf({ request }: Notifications.Notification): NotificationData {
  return request.content.data ?? {};
}
