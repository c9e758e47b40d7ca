import { authRequired } from '@/config/editionFeatures';
import { hasLocalDaemon } from '@/platform/localDaemon';

/** Whether the app may work with the host beside it without an account. */
export function isDesktopLocalModeEnabled(): boolean {
  return hasLocalDaemon() && !authRequired();
}
