/** Crash capture of the running app. It stands apart from the rest of telemetry so that it can be in place first. */
import { openStoreOnce } from '@/sync/cache/openStoreOnce';
import { type CrashRecord, installCrashCapture, takeCrash } from './crashCapture';

const openCrashStore = openStoreOnce('crash-capture');
let lastRoute = '';

export function installNativeCrashCapture(): void {
  // In a page the bundler defines that global too, and reports a fatal error to it for each bundle that is not fetched
  // yet.
  if (typeof document !== 'undefined') return;
  // The script runtime of phones defines this global; in Node the name does not exist.
  const errorUtils = typeof ErrorUtils === 'undefined' ? undefined : ErrorUtils;
  installCrashCapture(errorUtils, openCrashStore, () => lastRoute);
}

/** Remembers the screen that a crash would happen on. */
export function noteRoute(path: string): void {
  lastRoute = path.replace(/[?#].*$/s, '');
}

/** The crash that ended an earlier run, once. */
export function takeSavedCrash(): CrashRecord | null {
  const store = openCrashStore();
  return store && takeCrash(store);
}
