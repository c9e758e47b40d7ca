import { Alert } from 'react-native';
import type { NativeAlert, NativeAlertButton } from './nativeAlert';

export type { NativeAlert, NativeAlertButton };

export const nativeAlert: NativeAlert | null = (title, message, buttons) =>
  Alert.alert(title, message, buttons && [...buttons], { cancelable: false });
