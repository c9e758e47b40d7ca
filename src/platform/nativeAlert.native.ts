import { Alert, PixelRatio, Platform } from 'react-native';
import { wholeQuestion } from '@/utils/wholeQuestion';
import type { NativeAlert, NativeAlertButton } from './nativeAlert';

export type { NativeAlert, NativeAlertButton };

/** What surely fits the two lines of a title on Android. iOS shows all of it. */
const TITLE_MAX_CHARS = Platform.OS === 'android' ? 40 : Number.POSITIVE_INFINITY;

export const nativeAlert: NativeAlert | null = (title, message, buttons) => {
  const words = buttons
    ? wholeQuestion({ title, message }, buttons, TITLE_MAX_CHARS / PixelRatio.getFontScale())
    : { title, message };
  Alert.alert(words.title, words.message, buttons && [...buttons], { cancelable: false });
};

export const NATIVE_ALERT_MAX_BUTTONS = Platform.OS === 'android' ? 3 : Number.POSITIVE_INFINITY;
