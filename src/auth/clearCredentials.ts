import { withDeadline } from '@/net/abort';
import { clearConnectorsSwrCache } from '@/sync/cache/connectorsCache';
import { clearMobileProjectionCache, purgeMobileProjections } from '@/sync/cache/displayProjections';
import { drainMessageCacheWrites } from '@/sync/cache/messageCache';
import { clearRecentSessionSnapshots } from '@/sync/cache/recentSessions';
import { clearSessionListCache } from '@/sync/cache/sessionListCache';
import { clearWobbaHomeSnapshots } from '@/sync/cache/wobbaHomeSnapshot';
import { errorText } from '@/utils/errorText';
import { authTrace } from './authLog';
import { invokeDaemonAuthStore } from './hostAuthStore';
import { removeCachedMessages } from './storedCredentials';
import { TokenStorage } from './tokenStorage';

/** A store that never answers must not keep the credentials on the device. */
const MESSAGE_CACHE_TIMEOUT_MS = 5_000;

/**
 * The full local wipe at a sign-out and at the end of a sign-in: the account's caches, then its credentials.
 * What can't be emptied is left behind; fails when a host keeps its copy of the credentials.
 */
export async function clearCredentials(): Promise<void> {
  clearAccountCaches();
  authTrace(`[auth-clear-trace] clearCredentials() stack:\n${new Error().stack ?? '(no stack)'}`);
  try {
    await withDeadline(emptyMessageCache, MESSAGE_CACHE_TIMEOUT_MS, 'Emptying the message cache');
  } catch (error) {
    authTrace(`[auth] message cache not emptied: ${errorText(error)}`);
  }
  try {
    // The host goes first: a read between the two would bring its copy back into memory.
    await invokeDaemonAuthStore(null);
  } finally {
    await TokenStorage.removeCredentials();
  }
}

/** Empties the caches that need no wait, and ends the cache scope, so that none is written again. */
export function clearAccountCaches(): void {
  clearMobileProjectionCache();
  clearListCaches();
}

/** Frees the space without a sign-out. */
export async function purgeAccountCaches(): Promise<void> {
  purgeMobileProjections();
  clearListCaches();
  await emptyMessageCache();
}

function clearListCaches(): void {
  clearWobbaHomeSnapshots();
  clearConnectorsSwrCache();
  clearRecentSessionSnapshots();
  clearSessionListCache();
}

async function emptyMessageCache(): Promise<void> {
  // A write that began earlier would otherwise land after the removal.
  await drainMessageCacheWrites();
  await removeCachedMessages();
}
