/*
 * Fetches the native module `ShareInbox`, typed by the browser variant's contract.
 */
import type { ShareInbox } from './shareInbox';
import { turboModule } from './turboModule';

export type { ShareInbox };

export function nativeShareInbox(): ShareInbox | null {
  return turboModule<ShareInbox>('ShareInbox');
}
