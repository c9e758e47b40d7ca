import { hasEmbeddedAndroidDaemon } from './androidHost';
import { insideDesktopHost } from './desktopHost';

/** Whether a host daemon runs beside the app. Such a host also owns the credentials and renews them. */
export function hasLocalDaemon(): boolean {
  return insideDesktopHost() || hasEmbeddedAndroidDaemon();
}
