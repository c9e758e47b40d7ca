import { type TurboModule, TurboModuleRegistry } from 'react-native';
import type { QuickAskModule } from './quickAsk';

export type { QuickAskModule };

export function quickAskModule(): QuickAskModule | null {
  try {
    return TurboModuleRegistry.get<QuickAskModule & TurboModule>('QuickAsk');
  } catch {
    // A module that can't be set up is as good as none.
    return null;
  }
}
