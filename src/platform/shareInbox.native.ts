import { type TurboModule, TurboModuleRegistry } from 'react-native';
import type { ShareInbox } from './shareInbox';

export type { ShareInbox };

export function nativeShareInbox(): ShareInbox | null {
  try {
    return TurboModuleRegistry.get<ShareInbox & TurboModule>('ShareInbox');
  } catch {
    // A module that can't be set up is as good as none.
    return null;
  }
}
