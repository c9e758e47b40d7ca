import { DeviceEventEmitter, Platform } from 'react-native';
import type { LocalModelValues, NorvoPhoneUseModule } from './norvoPhoneUse';
import { turboModule } from './turboModule';

export type { LocalModelValues, NorvoPhoneUseModule };

/** Undefined until first use, and null in packages without the module. */
let phoneUseModule: NorvoPhoneUseModule | null | undefined;

export function norvoPhoneUseModule(): NorvoPhoneUseModule | null {
  if (phoneUseModule === undefined)
    phoneUseModule = Platform.OS === 'android' ? turboModule('NorvoPhoneUse') : null;
  return phoneUseModule;
}

export function listenDeviceEvent(name: string, handler: (value: unknown) => void): () => void {
  const subscription = DeviceEventEmitter.addListener(name, handler);
  return () => subscription.remove();
}
