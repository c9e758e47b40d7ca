/** The maintenance actions of the developer menu. Those that may lose data ask for a confirmation. */
import type { AuthContextValue } from '@/auth/AuthContext';
import { purgeAccountCaches } from '@/auth/clearCredentials';
import { getLatestVersion, setLastViewedVersion } from '@/components/updates/changelog/changelog';
import { runAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { clearDeviceCache } from '@/utils/deviceCache';

export async function testCrash(): Promise<void> {
  const options = { confirmText: 'Crash', destructive: true };
  if (!(await Modal.confirm('Test Crash', 'This will crash the app. Continue?', options))) return;
  // Thrown directly, the error would only reject this function's promise.
  setTimeout(() => {
    throw new Error('Test crash triggered from dev menu');
  });
}

/** Removes data that is loaded again when needed. Credentials, settings and drafts stay. */
export async function clearCachedData(): Promise<void> {
  const options = { confirmText: 'Clear', destructive: true };
  const question = 'Are you sure you want to clear all cached data?';
  if (!(await Modal.confirm('Clear Cache', question, options))) return;
  await runAction(() => Promise.all([clearDeviceCache(), purgeAccountCaches()]), {
    onDone: () => Modal.alert('Success', 'Cache has been cleared'),
  });
}

/** Goes back by one version. With 0, the device would count as new, and existing notes would not be news. */
export function resetChangelog(): void {
  setLastViewedVersion(Math.max(0, getLatestVersion() - 1));
  Modal.alert('Done', 'Changelog reset. Restart app to see the banner.');
}

/** Signs out, which removes the account's data from the device and reloads the app. */
export async function resetAppState(logout: AuthContextValue['logout']): Promise<void> {
  const options = { confirmText: 'Reset', destructive: true };
  if (!(await Modal.confirm('Reset App', 'This will delete all data. Are you sure?', options))) return;
  await runAction(logout);
}
