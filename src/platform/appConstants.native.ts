/*
 * Gathers what Expo and React Native report about the running app. The native modules are looked
 * up once, at load, and one that the build lacks becomes null instead of throwing.
 */
import { requireOptionalNativeModule } from 'expo';
import Constants from 'expo-constants';
import * as Device from 'expo-device';
import { NativeModules } from 'react-native';
import type { AppConstantsSource } from './appConstants';

export type { AppConstantsSource };

export const appConstants: AppConstantsSource = {
  constants: Constants,
  nativeModules: {
    constants: requireOptionalNativeModule<object>('ExponentConstants'),
    updates: requireOptionalNativeModule<object>('ExpoUpdates'),
    devLauncher: NativeModules.EXDevLauncher ?? null,
  },
  isDevice: Device.isDevice,
};
