/**
 * Android's notifications in the style of a phone call: they ring over the lock screen and have buttons, and the one of a
 * running call keeps the app and its microphone going in the background.
 */

/** A press on a button, or on the notification itself. */
type CallNotificationPress = { id: string; data: Readonly<Record<string, unknown>> };

type CallChannel = {
  id: string;
  name: string;
  importance: 'high' | 'low';
  sound?: string;
  /** Alternating pauses and vibrations; without it the phone doesn't vibrate. */
  vibrationPatternMs?: number[];
  bypassesDoNotDisturb?: boolean;
};

type CallNotificationButton = { title: string; pressId: string; opensApp: boolean };

/** Every one belongs to the category of calls, shows in full on the lock screen and can't be swiped away. */
export type CallNotification = {
  id: string;
  channelId: string;
  title: string;
  body: string;
  smallIcon: string;
  /** Reported for a press on the notification itself, which opens the app. */
  pressId: string;
  buttons: CallNotificationButton[];
  data?: Readonly<Record<string, string>>;
  /** Repeats the sound, lights up the screen and may take all of it, until the time is over. */
  ringing?: { sound: string; timeoutMs: number };
  /** Counts the time from here, in epoch milliseconds. */
  countsFrom?: number;
  /** Sounds when it is first shown, and not when it changes. */
  alertsOnce?: boolean;
  /** Runs as a foreground service that uses the microphone. */
  keepsMicrophone?: boolean;
};

export type CallNotificationKit = {
  createChannel(channel: CallChannel): Promise<void>;
  /** Replaces the one with the same id. */
  display(notification: CallNotification): Promise<void>;
  cancel(id: string): Promise<void>;
  /** The service runs until the task is done, or until it is stopped. */
  registerForegroundService(task: () => Promise<void>): void;
  stopForegroundService(): Promise<void>;
  /** Reports presses while the app is in front. */
  onPress(listener: (press: CallNotificationPress) => void): () => void;
  /**
   * Reports presses while the app is in the background, where the system may have started it without a screen. There is
   * one listener for the whole app.
   */
  onBackgroundPress(listener: (press: CallNotificationPress) => Promise<void>): void;
  /** The press that started the app, if any did. */
  initialPress(): Promise<CallNotificationPress | null>;
};

/** Null where the app has no such notifications: anywhere but on Android. */
export function loadNotifyKit(): CallNotificationKit | null {
  return null;
}
