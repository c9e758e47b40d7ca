/*
 * Reports the phone's system and the package's application id; an app without a page has no
 * origin.
 */
import * as Application from 'expo-application';
import { Platform } from 'react-native';
import type { PlatformName } from './runningApp';

export type { PlatformName };

export function platformName(): PlatformName {
  // Every system other than iOS counts as Android.
  return Platform.OS === 'ios' ? 'ios' : 'android';
}

export function applicationId(): string | null {
  return Application.applicationId;
}

export function pageOrigin(): string | null {
  return null;
}
