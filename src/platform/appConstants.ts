/** What the platform says about the running app, in its own words: for a developer to read, not for the app to act on. */
import Constants from 'expo-constants';

export type AppConstantsSource = {
  /** Reading a field may fail. */
  constants: object;
  /** The native modules behind the constants, the updates and a development build. */
  nativeModules: Record<'constants' | 'updates' | 'devLauncher', object | null>;
  /** False in a simulator. */
  isDevice: boolean;
};

export const appConstants: AppConstantsSource = {
  constants: Constants,
  nativeModules: { constants: null, updates: null, devLauncher: null },
  isDevice: true,
};
