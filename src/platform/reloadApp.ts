/** Restarts the app, as a fresh launch would. */
import { insideDesktopHost } from './desktopHost';

let isReloading = false;

export async function reloadApp(): Promise<void> {
  isReloading = true;
  window.location.reload();
}

/** The page runs on for a moment. If it went back in the history now, the app would start at that earlier address. */
export function isAppReloading(): boolean {
  return isReloading;
}

/** The browser asks the user before they close or reload a page that would lose something. */
export function askBeforeLeaving(wouldLose: () => boolean): void {
  if (typeof document === 'undefined') return;
  window.addEventListener('beforeunload', (event) => {
    if (!isReloading && wouldLose()) event.preventDefault();
  });
}

/** Waits for a network where the app is loaded over it: offline, the browser would show its own error page instead. */
export async function untilReloadable(): Promise<void> {
  if (globalThis.navigator?.onLine !== false || insideDesktopHost()) return;
  await new Promise((resolve) => window.addEventListener('online', resolve, { once: true }));
}
