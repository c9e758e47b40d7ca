/*
 * Gathers what Expo tells of the running bundle and its package into one record, read once when
 * the module loads.
 */
import * as Application from 'expo-application';
import * as Updates from 'expo-updates';
import type { RunningBundle } from './runningBundle';

export type { RunningBundle };

export const runningBundle: RunningBundle = {
  isEmbedded: Updates.isEmbeddedLaunch,
  updateId: Updates.updateId,
  channel: Updates.channel,
  runtimeVersion: Updates.runtimeVersion,
  packageVersion: Application.nativeApplicationVersion,
  packageBuild: Application.nativeBuildVersion,
};
