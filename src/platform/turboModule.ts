import { type TurboModule, TurboModuleRegistry } from 'react-native';

/** A module of the phone's own code, which not every package has. One that can't be set up counts as missing. */
export function turboModule<Module extends object>(name: string): Module | null {
  try {
    return TurboModuleRegistry.get<Module & TurboModule>(name);
  } catch {
    return null;
  }
}
