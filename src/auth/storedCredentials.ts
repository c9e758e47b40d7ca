/**
 * Where the credentials live: with the desktop shell, with the embedded Android host, in the browser's
 * storage or in the phone's own store. Each home offers the same three operations.
 */
import { hasEmbeddedAndroidDaemon } from '@/platform/androidHost';
import { asyncKeyValueStore } from '@/platform/asyncKeyValueStore';
import { insideDesktopHost } from '@/platform/desktopHost';
import { clearLargeCaches } from '@/sync/cache/clearLargeCaches';
import { isMessageCacheKey } from '@/sync/cache/messageCacheEntry';
import { errorText } from '@/utils/errorText';
import { authHost } from './authHost';
import { authTrace } from './authLog';
import { CREDENTIALS_KEY, currentAuthStorageScope, legacyAuthStorageKey } from './authScope';
import {
  type AuthStoreView,
  browserAuthStore,
  clearCredentialsFromStore,
  isQuotaError,
  nativeAuthStore,
  parseStoredCredentials,
  readCredentialsFromStore,
  writeCredentialsToStore,
} from './authStoreView';
import type { AuthCredentials } from './credentials';
import { invokeDaemonAuthStore, readDaemonAuthStore } from './hostAuthStore';

/** False once a later operation or a change of server has made the caller's result worthless. */
export type IsCurrent = () => boolean;

type CredentialsHome = {
  read(isCurrent: IsCurrent): Promise<AuthCredentials | null>;
  write(credentials: AuthCredentials, isCurrent: IsCurrent): Promise<void>;
  clear(): Promise<void>;
};

/** The shell keeps the credentials; its window's storage may hold a copy from before it did. */
const desktopHome: CredentialsHome = {
  read: async (isCurrent) => {
    const read = await readDaemonAuthStore(isCurrent);
    removeWindowCopy();
    return read.status === 'ok' ? read.credentials : null;
  },
  write: async () => removeWindowCopy(),
  clear: async () => removeWindowCopy(),
};

/** The host keeps the credentials; the app's own store may hold those from before the host was there. */
const androidHome: CredentialsHome = {
  read: readAndroidDaemonCredentials,
  write: dropNativeCredentialCopies,
  clear: dropNativeCredentialCopies,
};

const phoneHome: CredentialsHome = {
  read: readOwnCredentials,
  write: async (credentials, isCurrent) => {
    try {
      writeCredentialsToStore(nativeAuthStore(), credentials);
    } catch (error) {
      if (!isQuotaError(error)) throw error;
      await removeCachedMessages();
      if (!isCurrent()) return;
      writeCredentialsToStore(nativeAuthStore(), credentials);
    }
    await forgetAsyncCopies();
  },
  clear: dropNativeCredentialCopies,
};

const browserHome = (store: AuthStoreView): CredentialsHome => ({
  read: async () => readCredentialsFromStore(store),
  write: async (credentials) => {
    try {
      writeCredentialsToStore(store, credentials);
    } catch (error) {
      if (!isQuotaError(error)) throw error;
      // The cached messages lie in IndexedDB.
      clearLargeCaches();
      writeCredentialsToStore(store, credentials);
    }
  },
  clear: async () => clearCredentialsFromStore(store),
});

export async function readStoredCredentials(isCurrent: IsCurrent): Promise<AuthCredentials | null> {
  return credentialsHome().read(isCurrent);
}

export async function writeStoredCredentials(
  credentials: AuthCredentials,
  isCurrent: IsCurrent,
): Promise<void> {
  return credentialsHome().write(credentials, isCurrent);
}

export async function clearStoredCredentials(): Promise<void> {
  return credentialsHome().clear();
}

/** Reads the credentials synchronously. Null where a host keeps them. */
export function peekStoredCredentials(): AuthCredentials | null {
  if (authHost()) return null;
  return readCredentialsFromStore(browserAuthStore() ?? nativeAuthStore());
}

/** The store in which other windows change the credentials too; null where a host or a phone keeps them. */
export function sharedAuthStore(): AuthStoreView | null {
  return authHost() ? null : browserAuthStore();
}

/** Makes room: the cached messages can be fetched again. */
export async function removeCachedMessages(): Promise<void> {
  const keys = await asyncKeyValueStore.getAllKeys();
  await asyncKeyValueStore.multiRemove(keys.filter(isMessageCacheKey));
}

function credentialsHome(): CredentialsHome {
  if (insideDesktopHost()) return desktopHome;
  if (hasEmbeddedAndroidDaemon()) return androidHome;
  const browserStore = browserAuthStore();
  return browserStore ? browserHome(browserStore) : phoneHome;
}

async function readAndroidDaemonCredentials(isCurrent: IsCurrent): Promise<AuthCredentials | null> {
  const hostRead = await readDaemonAuthStore(isCurrent);
  if (hostRead.status === 'ok') {
    await dropNativeCredentialCopies();
    return hostRead.credentials;
  }
  const copy = await readOwnCredentials(isCurrent);
  if (copy && hostRead.status === 'empty' && isCurrent()) await handOver(copy, isCurrent);
  return copy;
}

/** Hands the app's own copy to a host without credentials, and deletes it once the host returns the same tokens. */
async function handOver(copy: AuthCredentials, isCurrent: IsCurrent): Promise<void> {
  try {
    await invokeDaemonAuthStore(copy, isCurrent);
    const hostRead = await readDaemonAuthStore(isCurrent);
    if (
      hostRead.status === 'ok' &&
      hostRead.credentials.refreshToken === copy.refreshToken &&
      hostRead.credentials.accessToken === copy.accessToken
    ) {
      await dropNativeCredentialCopies();
      authTrace('[auth] handed stored credentials to the embedded daemon', 'info');
    } else {
      authTrace(
        `[auth] embedded daemon did not hold the handed credentials (${hostRead.status}); keeping the stored copy`,
      );
    }
  } catch (error) {
    authTrace(`[auth] credential handoff to the embedded daemon failed: ${errorText(error)}`);
  }
}

/** Reads the phone's own store, or else the copy that an earlier version left in the asynchronous store, and migrates it. */
async function readOwnCredentials(isCurrent: IsCurrent): Promise<AuthCredentials | null> {
  const store = nativeAuthStore();
  const own = readCredentialsFromStore(store);
  if (own) return own;
  const found =
    (await readAsyncCopy(legacyAuthStorageKey(currentAuthStorageScope()))) ??
    (await readAsyncCopy(CREDENTIALS_KEY));
  // A sign-out or sign-in during the wait must not be undone by what was read before it.
  if (!found || !isCurrent()) return null;
  try {
    writeCredentialsToStore(store, found);
  } catch {
    // Without room it stays where it is, and is found there again.
    return found;
  }
  await forgetAsyncCopies();
  return found;
}

async function readAsyncCopy(key: string): Promise<AuthCredentials | null> {
  return parseStoredCredentials(await asyncKeyValueStore.getItem(key))?.credentials ?? null;
}

async function dropNativeCredentialCopies(): Promise<void> {
  clearCredentialsFromStore(nativeAuthStore());
  await forgetAsyncCopies();
}

async function forgetAsyncCopies(): Promise<void> {
  try {
    await asyncKeyValueStore.multiRemove([legacyAuthStorageKey(currentAuthStorageScope()), CREDENTIALS_KEY]);
  } catch {
    // The record in the phone's own store is read first.
  }
}

function removeWindowCopy(): void {
  try {
    browserAuthStore()?.delete(CREDENTIALS_KEY);
  } catch {
    // A copy that can't be deleted is never read.
  }
}
