import { type TurboModule, TurboModuleRegistry } from 'react-native';

type CallScreenModule = TurboModule & {
  setOverLockScreen(on: boolean): void;
  setProximity(on: boolean): void;
};

/** Undefined until first use, and null in packages without the module. */
let callScreenModule: CallScreenModule | null | undefined;

export const setOverLockScreen = (on: boolean): void => ask((module) => module.setOverLockScreen(on));

export const setProximity = (on: boolean): void => ask((module) => module.setProximity(on));

function ask(use: (module: CallScreenModule) => void): void {
  try {
    if (callScreenModule === undefined)
      callScreenModule = TurboModuleRegistry.get<CallScreenModule>('CallScreen');
    if (callScreenModule) use(callScreenModule);
  } catch {
    // The call goes on without it.
  }
}
