/** The steps of signing in and out, in an order that never shows one account the data of another. */
import { forgetCompanionDevices } from '@/companion/companionDevices';
import { buildVariant } from '@/config/buildVariant';
import { withDeadline } from '@/net/abort';
import { dismissAllNotifications } from '@/platform/notifications';
import { inTurnOfWindows } from '@/platform/openWindows';
import { untilReloadable } from '@/platform/reloadApp';
import { noteAccountChange } from '@/sync/server/captureAccount';
import { getServerConfigGeneration } from '@/sync/server/serverConfig';
import { clearPersistence, loadProfile } from '@/sync/settings/persistence';
import {
  claimRecords,
  recordsOwner,
  recordsTakenElsewhere,
  releaseRecords,
} from '@/sync/settings/recordsOwner';
import { trackLogout } from '@/track/tracking';
import { errorText } from '@/utils/errorText';
import { authTrace } from './authLog';
import { authPorts } from './authPorts';
import { currentAuthStorageScope, scopesCompatible } from './authScope';
import { clearCredentials } from './clearCredentials';
import { type AuthCredentials, type AuthTokens, credentialsFromAuthResponse } from './credentials';
import { markSignedOut } from './signOutMark';
import { loadCredentials, saveCredentials, sharedCredentials } from './tokenStorage';

/** Without a network, the sign-out continues after this time. */
const END_NOTIFICATIONS_TIMEOUT_MS = 3_000;
const WIPE = 'sign-out';

export type SignInOptions = {
  /** The installation that the sign-in was made for. */
  machineId?: string;
};

/** `showSignedIn` is called once the credentials are stored, before the sync engine has started. */
export async function signIn(
  tokens: AuthTokens,
  options: SignInOptions,
  showSignedIn: (credentials: AuthCredentials) => void,
): Promise<void> {
  const credentials = credentialsFromAuthResponse(tokens, options);
  if (replacesAccount(credentials)) {
    const generation = getServerConfigGeneration();
    await authPorts.confirmReplacedAccount();
    markSignedOut(false);
    // The records go before the new credentials come, and the next start restores the new account into empty stores.
    await removePreviousAccount(generation);
    await saveCredentials(credentials);
    return authPorts.reloadApp();
  }
  markSignedOut(false);
  await saveCredentials(credentials);
  claimRecordsFor(credentials);
  authPorts.syncSetLocalModeCredentials(credentials);
  showSignedIn(credentials);
  await authPorts.syncCreate(credentials);
  prefetchManagedKeys();
}

/**
 * For credentials that were stored before this start, or that a host obtained itself. False when the records in memory
 * belong to another user, or another window has signed the account out: the app then reloads without them.
 */
export async function restoreAccount(credentials: AuthCredentials): Promise<boolean> {
  if (recordsTakenElsewhere()) {
    await authPorts.reloadApp();
    return false;
  }
  // The servers are not compared: a host may keep its sign-in when another address is set in the app.
  if (credentials.userId && isOtherUser(credentials)) {
    await removePreviousAccount();
    await authPorts.reloadApp();
    return false;
  }
  if (recordsOwner()) return true;
  // A sign-out removes the owner first and the credentials later. What this window writes in between would stay.
  let isSignedIn = true;
  await inTurnOfWindows(WIPE, async () => {
    isSignedIn = sharedCredentials(credentials) !== null;
    if (isSignedIn) claimRecordsFor(credentials);
  });
  if (!isSignedIn) await authPorts.reloadApp();
  return isSignedIn;
}

/** Fails, without reloading, when the credentials can still be read after the wipe. */
export async function signOut(showSignedOut: () => void): Promise<void> {
  // The last tracked events still need the token. The sign-out doesn't wait until they are sent.
  trackLogout();
  await attempt('ending the notifications', () =>
    withDeadline(authPorts.endNotifications, END_NOTIFICATIONS_TIMEOUT_MS),
  );
  await inTurnOfWindows(WIPE, wipeAccount);
  showSignedOut();
  try {
    await untilReloadable();
    await authPorts.reloadApp();
  } catch (error) {
    authTrace(`[auth] reload after the sign-out failed: ${errorText(error)}`);
  }
}

async function wipeAccount(): Promise<void> {
  clearRecords();
  await attempt('removing the managed model keys', authPorts.clearManagedLlmKeys);
  try {
    await clearCredentials();
    if (await loadCredentials()) throw new Error('The credentials could not be removed from this device');
  } catch (error) {
    // The user stays signed in, and what they write from here on must be kept.
    claimRecords(recordsOwner());
    throw error;
  }
  // After the wipe, which makes room for it in a full store.
  markSignedOut(true);
  await attempt('emptying the file cache', authPorts.clearFileCache);
  await attempt('dismissing the notifications', dismissAllNotifications);
  // Another window may have written before it was notified of the sign-out.
  clearRecords();
}

/** Fetches the managed model keys in the background, if the build has any. */
export function prefetchManagedKeys(): void {
  if (!buildVariant.allowManagedProxy) return;
  // They are fetched again when they are needed.
  authPorts.prefetchManagedLlmKeys().catch(() => {});
}

/** Whether the device holds records of another account, such as drafts, which a sign-in would delete. */
export function replacesAccount(account: Pick<AuthCredentials, 'userId'>): boolean {
  return isOtherUser(account) || isOtherServer() || recordsTakenElsewhere();
}

/** On a device that has stored no owner yet, the profile names the previous user. */
function isOtherUser({ userId }: Pick<AuthCredentials, 'userId'>): boolean {
  const previousUserId = recordsOwner()?.userId ?? loadProfile().id;
  return previousUserId !== '' && previousUserId !== userId;
}

function isOtherServer(): boolean {
  const owner = recordsOwner();
  return owner !== null && !scopesCompatible(owner.server, currentAuthStorageScope());
}

/** An owner that is stored already keeps its exact text, by which other windows recognise it. */
function claimRecordsFor({ userId }: AuthCredentials): void {
  claimRecords(recordsOwner() ?? (userId ? { userId, server: currentAuthStorageScope() } : null));
}

/** After an expired sign-in the account's records are still there, on the device and in memory. */
async function removePreviousAccount(generation = getServerConfigGeneration()): Promise<void> {
  noteAccountChange();
  await authPorts.clearManagedLlmKeys();
  await authPorts.clearFileCache();
  await attempt('dismissing the notifications', dismissAllNotifications);
  if (generation !== getServerConfigGeneration())
    throw new Error('The server was changed during the sign-in');
  clearRecords();
}

function clearRecords(): void {
  releaseRecords();
  clearPersistence();
  try {
    forgetCompanionDevices();
  } catch (error) {
    authTrace(`[auth] tokens of companion devices not removed: ${errorText(error)}`);
  }
}

/** Logs a failure, which must not keep the user signed in. */
async function attempt(name: string, step: () => Promise<void>): Promise<void> {
  try {
    await step();
  } catch (error) {
    authTrace(`[auth] ${name} failed: ${errorText(error)}`);
  }
}
