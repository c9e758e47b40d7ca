/** Restarts the app, as a fresh launch would. */
import { insideDesktopHost } from './desktopHost';

export async function reloadApp(): Promise<void> {
  window.location.reload();
}

/** Waits for a network where the app is loaded over it: offline, the browser would show its own error page instead. */
export async function untilReloadable(): Promise<void> {
  if (globalThis.navigator?.onLine !== false || insideDesktopHost()) return;
  await new Promise((resolve) => window.addEventListener('online', resolve, { once: true }));
}
