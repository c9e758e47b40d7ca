import { DeviceEventEmitter, Platform } from 'react-native';
import type { LocalModelValues, NorvoPhoneUseModule } from './norvoPhoneUse';
import { turboModule } from './turboModule';

export type { LocalModelValues, NorvoPhoneUseModule };

/** Undefined until first asked for: a package has the module or lacks it for good. */
let held: NorvoPhoneUseModule | null | undefined;

export function norvoPhoneUseModule(): NorvoPhoneUseModule | null {
  if (held === undefined) held = Platform.OS === 'android' ? turboModule('NorvoPhoneUse') : null;
  return held;
}

export function listenDeviceEvent(name: string, handler: (value: unknown) => void): () => void {
  const subscription = DeviceEventEmitter.addListener(name, handler);
  return () => subscription.remove();
}
