import { Alert, Platform } from 'react-native';
import type { NativeAlert, NativeAlertButton } from './nativeAlert';

export type { NativeAlert, NativeAlertButton };

export const nativeAlert: NativeAlert | null = (title, message, buttons) => {
  Alert.alert(title, message, buttons && [...buttons], { cancelable: false });
};

export const NATIVE_ALERT_MAX_BUTTONS = Platform.OS === 'android' ? 3 : Number.POSITIVE_INFINITY;
