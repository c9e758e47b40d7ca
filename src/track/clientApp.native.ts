/*
 * Describes the installed app for telemetry, read once at load; a missing version or build becomes
 * '?'.
 */
import * as Application from 'expo-application';
import { Platform } from 'react-native';
import type { ClientApp } from './clientEvents';

export const clientApp: ClientApp = {
  version: Application.nativeApplicationVersion ?? '?',
  build: Application.nativeBuildVersion ?? '?',
  platform: Platform.OS,
  os: String(Platform.Version ?? ''),
};
