/** The steps of signing in and out, in an order that never shows one account the data of another. */
import { buildVariant } from '@/config/buildVariant';
import { getServerConfigGeneration } from '@/sync/server/serverConfig';
import { setPersistenceReadOnly } from '@/sync/settings/persistedValues';
import { clearPersistence, loadProfile } from '@/sync/settings/persistence';
import { trackLogout } from '@/track/tracking';
import { errorText } from '@/utils/errorText';
import { authTrace } from './authLog';
import { authPorts } from './authPorts';
import { clearCredentials } from './clearCredentials';
import { type AuthCredentials, type AuthTokens, credentialsFromAuthResponse } from './credentials';
import { markSignedOut } from './signOutMark';
import { loadCredentials, saveCredentials } from './tokenStorage';

export type SignInOptions = {
  /** The installation that the sign-in was made for. */
  machineId?: string;
};

/** Whose records the stores in memory still hold, although the device's are cleared; until the app reloads. */
let leftInMemory = '';

/** `showSignedIn` is called once the credentials are stored, before the sync engine has started. */
export async function signIn(
  tokens: AuthTokens,
  options: SignInOptions,
  showSignedIn: (credentials: AuthCredentials) => void,
): Promise<void> {
  const credentials = credentialsFromAuthResponse(tokens, options);
  markSignedOut(false);
  const previousUserId = leftInMemory || loadProfile().id;
  if (previousUserId && previousUserId !== credentials.userId) {
    return replaceAccount(previousUserId, credentials);
  }
  await saveCredentials(credentials);
  // After a sign-out whose reload never came, the records in memory are this account's again.
  setPersistenceReadOnly(false);
  authPorts.syncSetLocalModeCredentials(credentials);
  showSignedIn(credentials);
  await authPorts.syncCreate(credentials);
  prefetchManagedKeys();
}

/** Fails, without reloading, when the credentials can still be read after the wipe. */
export async function signOut(showSignedOut: () => void): Promise<void> {
  // Its last events still need the token; nobody waits for their way to the server.
  trackLogout();
  markSignedOut(true);
  clearRecords(loadProfile().id);
  await emptied('managed model keys', authPorts.clearManagedLlmKeys);
  await clearCredentials();
  if (await loadCredentials()) throw new Error('The credentials could not be removed from this device');
  await emptied('file cache', authPorts.clearFileCache);
  showSignedOut();
  try {
    await reloadWithoutRecords();
  } catch (error) {
    authTrace(`[auth] reload after the sign-out failed: ${errorText(error)}`);
  }
}

/** Fetches the managed model keys ahead of use where the build has any; nobody waits for them. */
export function prefetchManagedKeys(): void {
  if (!buildVariant.allowManagedProxy) return;
  // They are fetched again when they are needed.
  authPorts.prefetchManagedLlmKeys().catch(() => {});
}

/**
 * After an expired sign-in the previous account's records are still there, on the device and in memory.
 * They go before the new credentials come, and the next start restores the new account into empty stores.
 */
async function replaceAccount(previousUserId: string, credentials: AuthCredentials): Promise<void> {
  const generation = getServerConfigGeneration();
  await authPorts.clearManagedLlmKeys();
  await authPorts.clearFileCache();
  if (generation !== getServerConfigGeneration())
    throw new Error('The server was changed during the sign-in');
  clearRecords(previousUserId);
  await saveCredentials(credentials);
  await reloadWithoutRecords();
}

function clearRecords(userId: string): void {
  leftInMemory ||= userId;
  clearPersistence();
}

/** The stores in memory write their records back at any event until the page is gone: a draft even as its screen closes. */
function reloadWithoutRecords(): Promise<void> {
  setPersistenceReadOnly(true);
  clearPersistence();
  return authPorts.reloadApp();
}

/** A cache that can't be emptied must not keep the user signed in. */
async function emptied(name: string, clear: () => Promise<void>): Promise<void> {
  try {
    await clear();
  } catch (error) {
    authTrace(`[auth] ${name} not emptied at the sign-out: ${errorText(error)}`);
  }
}
