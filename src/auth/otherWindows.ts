/** The windows of a browser share one sign-in. When one of them ends or changes it, the others reload. */
import { onStorageChange } from '@/platform/storageChanges';
import { hasReleasedRecords, onRecordsTakenElsewhere } from '@/sync/settings/recordsOwner';
import { errorText } from '@/utils/errorText';
import { authHost } from './authHost';
import { authTrace } from './authLog';
import { authPorts } from './authPorts';
import { CREDENTIALS_KEY } from './authScope';
import { parseStoredCredentials } from './authStoreView';
import { clearAccountCaches } from './clearCredentials';

let isReloading = false;

/** Listens for as long as the app runs. */
export function followOtherWindows(): void {
  onRecordsTakenElsewhere(reloadForOtherWindow);
  // A host keeps the credentials itself, and notifies its windows when they expire.
  if (authHost()) return;
  onStorageChange(CREDENTIALS_KEY, (before, after) => {
    if (userIdIn(before) !== userIdIn(after)) reloadForOtherWindow();
  });
}

/**
 * Doesn't deal with drafts: after an expired sign-in this window still saves them as the page closes, and after a sign-out
 * it no longer owns the records.
 */
export function reloadForOtherWindow(): void {
  // A reload would cut this window's own sign-out short.
  if (isReloading || hasReleasedRecords()) return;
  isReloading = true;
  authPorts.syncSetLocalModeCredentials(null);
  // This window may have written to them since the other one cleared them.
  clearAccountCaches();
  authPorts
    .reloadApp()
    .catch((error) => authTrace(`[auth] reload for another window failed: ${errorText(error)}`));
}

function userIdIn(storedText: string | null): string | undefined {
  return parseStoredCredentials(storedText)?.credentials.userId;
}
