/** The system's notifications on phones. Browsers get none, and the desktop host shows its own. */

export type NotificationPermission = 'granted' | 'denied' | 'undetermined';

/** What the sender put into a notification for the app. */
export type NotificationData = Readonly<Record<string, unknown>>;

/** How a notification shows that arrives while the app is in front. */
export type NotificationPresentation = { banner: boolean; sound: boolean; badge: boolean; list: boolean };

/** The user tapped a notification, or one of its actions. */
export type NotificationResponse = {
  /** Differs also from that of a notification which this one has replaced. */
  notificationId: string;
  actionId: string;
  data: NotificationData;
  /** The text that the user typed, for an action with a text field. */
  userText?: string;
};

/** On Android every notification belongs to a channel, which the user can silence. */
export type NotificationChannel = {
  id: string;
  name: string;
  /** Alternating pauses and vibrations. */
  vibrationPatternMs: number[];
  lightColor?: string;
  /** A sound file of the app, in place of the system's sound. */
  sound?: string;
  /** Shows in full on the lock screen, and sounds even while the phone is set not to disturb. */
  isCall?: boolean;
};

/** A button of a notification. */
export type NotificationAction = {
  id: string;
  title: string;
  opensApp: boolean;
  isDestructive?: boolean;
  /** Opens a field to type into, with a button that sends the text. */
  textInput?: { sendTitle: string; placeholder: string };
};

export function setNotificationPresentation(
  _rule: (data: NotificationData) => NotificationPresentation,
): void {}

/** Its notifications have the highest importance. */
export async function createNotificationChannel(_channel: NotificationChannel): Promise<void> {}

/** Notifications of this category have these buttons. */
export async function setNotificationCategory(_id: string, _actions: NotificationAction[]): Promise<void> {}

/** Removes all notifications of the app. */
export async function dismissAllNotifications(): Promise<void> {}

/** Asks the user, unless they have decided already. A second refusal would be final on Android. */
export async function askForNotifications(): Promise<NotificationPermission> {
  return 'denied';
}

/** Calls back for notifications that arrive while the app is in front. */
export function onNotificationReceived(_listener: (data: NotificationData) => void): () => void {
  return () => {};
}

/** The response that opened the app, if any. Each caller gets it, and may get it again after a restart: see `takeResponse`. */
export async function getLastNotificationResponse(): Promise<NotificationResponse | null> {
  return null;
}

/**
 * Makes Android start the app, without a screen, when the user answers a notification while the app is closed, as iOS does
 * by itself. `finish` also runs when a notification arrives. Android may end the app once it is done.
 */
export async function startAppForResponses(_finish: () => Promise<void>): Promise<void> {}

export function onNotificationResponse(_listener: (response: NotificationResponse) => void): () => void {
  return () => {};
}
