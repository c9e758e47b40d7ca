/** The system's own alert dialog. Browsers and the desktop host have none that fits, and the app draws its own there. */
export type NativeAlertButton = {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
};

/** Closes only through one of its buttons. Without any, the system adds one. */
export type NativeAlert = (title: string, message?: string, buttons?: readonly NativeAlertButton[]) => void;

export const nativeAlert: NativeAlert | null = null;

/** The system silently drops further buttons. */
export const NATIVE_ALERT_MAX_BUTTONS: number = 0;
