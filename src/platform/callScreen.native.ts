import { type TurboModule, TurboModuleRegistry } from 'react-native';

type CallScreenModule = TurboModule & {
  setOverLockScreen(on: boolean): void;
  setProximity(on: boolean): void;
};

/** Undefined until first asked for: a package has the module or lacks it for good. */
let held: CallScreenModule | null | undefined;

export const setOverLockScreen = (on: boolean): void => ask((module) => module.setOverLockScreen(on));

export const setProximity = (on: boolean): void => ask((module) => module.setProximity(on));

function ask(use: (module: CallScreenModule) => void): void {
  try {
    if (held === undefined) held = TurboModuleRegistry.get<CallScreenModule>('CallScreen');
    if (held) use(held);
  } catch {
    // The call goes on without it.
  }
}
