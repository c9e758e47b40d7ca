/** The kind of client that the user's messages say they were written with. */
import { platformName } from '@/platform/runningApp';
import { isTauri } from './tauri';

export function resolveSentFrom(): string {
  return isTauri() ? 'desktop' : platformName();
}
