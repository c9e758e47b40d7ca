/*
 * Fetches the native module `QuickAsk`, typed by the browser variant's contract.
 */
import type { QuickAskModule } from './quickAsk';
import { turboModule } from './turboModule';

export type { QuickAskModule };

export function quickAskModule(): QuickAskModule | null {
  return turboModule<QuickAskModule>('QuickAsk');
}
