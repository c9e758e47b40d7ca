/*
 * Reads the package's manifest from Expo's native module and the running one from `expoConfig`.
 */
import { requireOptionalNativeModule } from 'expo';
import Constants from 'expo-constants';

export function embeddedManifest(): unknown {
  return requireOptionalNativeModule<{ manifest?: unknown }>('ExponentConstants')?.manifest ?? null;
}

export function runningManifest(): unknown {
  return Constants.expoConfig;
}
