import { Alert, Platform } from 'react-native';
import type { NativeAlert, NativeAlertButton } from './nativeAlert';

export type { NativeAlert, NativeAlertButton };

/** A quicker press was meant for what lay there before. */
const SEEN_AFTER_MS = 800;

export const nativeAlert: NativeAlert | null = (title, message, buttons) => {
  const shownAt = performance.now();
  const isSeen = () => performance.now() - shownAt >= SEEN_AFTER_MS;
  const answers = buttons?.map((button) => {
    const leadsAway = button.style === 'cancel' || !button.onPress;
    const press = () => (leadsAway || isSeen() ? button.onPress?.() : nativeAlert?.(title, message, buttons));
    return { ...button, onPress: press };
  });
  Alert.alert(title, message, answers, { cancelable: false });
};

export const NATIVE_ALERT_MAX_BUTTONS = Platform.OS === 'android' ? 3 : Number.POSITIVE_INFINITY;
