import { DeviceEventEmitter, Platform, type TurboModule, TurboModuleRegistry } from 'react-native';
import type { LocalModelValues, NorvoPhoneUseModule } from './norvoPhoneUse';

export type { LocalModelValues, NorvoPhoneUseModule };

/** Undefined until first asked for: a package has the module or lacks it for good. */
let held: NorvoPhoneUseModule | null | undefined;

export function norvoPhoneUseModule(): NorvoPhoneUseModule | null {
  if (held === undefined) held = findModule();
  return held;
}

export function listenDeviceEvent(name: string, handler: (value: unknown) => void): () => void {
  const subscription = DeviceEventEmitter.addListener(name, handler);
  return () => subscription.remove();
}

function findModule(): NorvoPhoneUseModule | null {
  if (Platform.OS !== 'android') return null;
  try {
    return TurboModuleRegistry.get<NorvoPhoneUseModule & TurboModule>('NorvoPhoneUse');
  } catch {
    // A module that can't be set up is as good as none: the app works without an embedded host.
    return null;
  }
}
