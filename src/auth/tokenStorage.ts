/**
 * The signed-in user's credentials for the current server, with a memory copy. Operations overlap across waits: the latest
 * write or removal wins, and a read that one of them overtook resolves to null.
 */
import { getServerConfigGeneration } from '@/sync/server/serverConfig';
import { recordsTakenElsewhere } from '@/sync/settings/recordsOwner';
import { currentAuthStorageKey } from './authScope';
import { readCredentialsFromStore } from './authStoreView';
import { type AuthCredentials, NOT_STORED } from './credentials';
import { invokeDaemonAuthStore } from './hostAuthStore';
import {
  clearStoredCredentials,
  peekStoredCredentials,
  readStoredCredentials,
  sharedAuthStore,
  writeStoredCredentials,
} from './storedCredentials';

/** The server that an operation was begun for. */
type ServerMark = { key: string; configGeneration: number };

type PendingRead = ServerMark & { result: Promise<AuthCredentials | null> };

let cached: { key: string; credentials: AuthCredentials } | null = null;
let pendingRead: PendingRead | null = null;
let latestRead = 0;
/** Counts writes and removals. A read must not count: it would make a sign-in under way look overtaken. */
let latestChange = 0;
let ownerGeneration = 0;

export const TokenStorage = {
  /** Null also where a host owns the credentials and none were read from it yet. */
  peekCredentials(): AuthCredentials | null {
    try {
      const key = currentAuthStorageKey();
      if (cached?.key === key) return cached.credentials;
      const credentials = peekStoredCredentials();
      if (credentials) cacheLoaded(key, credentials);
      return credentials;
    } catch {
      // An unreadable store counts as empty.
      return null;
    }
  },

  async getCredentials(): Promise<AuthCredentials | null> {
    const peeked = TokenStorage.peekCredentials();
    if (peeked) return peeked;
    try {
      const mark = markServer();
      if (pendingRead && isSameServer(pendingRead, mark)) return await pendingRead.result;
      return await startRead(mark);
    } catch {
      return null;
    }
  },

  /** False when the credentials could not be stored, or when a later change overtook this one. */
  async setCredentials(record: AuthCredentials): Promise<boolean> {
    const change = beginChange();
    try {
      const mark = markServer();
      const isCurrent = () => change === latestChange && isSameServer(mark, markServer());
      const credentials = { ...record, token: record.accessToken };
      const isNewOwner = TokenStorage.peekCredentials()?.userId !== credentials.userId;
      if (isNewOwner) ownerGeneration++;

      await writeStoredCredentials(credentials, isCurrent);
      if (!isCurrent()) return false;
      overtakeReads();
      cached = { key: mark.key, credentials };
      // Advanced again, since an operation that began during the write may still have seen the previous owner.
      if (isNewOwner) ownerGeneration++;
      return true;
    } catch {
      return false;
    }
  },

  async removeCredentials(): Promise<boolean> {
    const change = beginChange();
    ownerGeneration++;
    // From here on only the store is read, so that nobody continues with credentials that are being removed.
    cached = null;
    try {
      const mark = markServer();
      await clearStoredCredentials();
      return change === latestChange && isSameServer(mark, markServer());
    } catch {
      return false;
    }
  },
};

export function loadCredentials(): Promise<AuthCredentials | null> {
  return TokenStorage.getCredentials();
}

export async function getAccessToken(): Promise<string | null> {
  return (await loadCredentials())?.accessToken ?? null;
}

/** Stores credentials that the app itself obtained; a host that owns the credentials gets them first. */
export async function saveCredentials(credentials: AuthCredentials): Promise<void> {
  const generation = getServerConfigGeneration();
  await invokeDaemonAuthStore(credentials);
  // They must not be stored for a server that was chosen meanwhile.
  const stored =
    generation === getServerConfigGeneration() && (await TokenStorage.setCredentials(credentials));
  if (!stored) throw new Error(NOT_STORED);
}

/** Stores credentials that a host has issued and stored itself. */
export async function saveCredentialsLocal(credentials: AuthCredentials): Promise<void> {
  if (!(await TokenStorage.setCredentials(credentials))) {
    throw new Error(`${NOT_STORED} locally`);
  }
}

/**
 * The sign-in of `known` as the browser's windows have left it: other tokens when one of them renewed or signed in
 * again, null when it is over or another user's took its place, else `known` itself.
 */
export function sharedCredentials(known: AuthCredentials): AuthCredentials | null {
  try {
    const store = sharedAuthStore();
    if (!store) return known;
    const stored = readCredentialsFromStore(store);
    // A sign-out clears the records before the credentials.
    if (stored?.userId !== known.userId || recordsTakenElsewhere()) return null;
    if (stored.refreshToken === known.refreshToken) return known;
    cached = { key: currentAuthStorageKey(), credentials: stored };
    return stored;
  } catch {
    // Without the store this window renews as if it were alone.
    return known;
  }
}

/** Advances with every change of the signed-in owner; what was computed for an older one is dropped. */
export function getAuthOwnerGeneration(): number {
  return ownerGeneration;
}

function startRead(mark: ServerMark): Promise<AuthCredentials | null> {
  const ticket = ++latestRead;
  const isCurrent = () => ticket === latestRead && isSameServer(mark, markServer());
  const read = async () => {
    try {
      const credentials = await readStoredCredentials(isCurrent);
      if (!credentials || !isCurrent()) return null;
      cacheLoaded(mark.key, credentials);
      return credentials;
    } finally {
      if (ticket === latestRead) pendingRead = null;
    }
  };
  pendingRead = { ...mark, result: read() };
  return pendingRead.result;
}

function overtakeReads(): void {
  latestRead++;
  pendingRead = null;
}

function beginChange(): number {
  overtakeReads();
  return ++latestChange;
}

function cacheLoaded(key: string, credentials: AuthCredentials): void {
  cached = { key, credentials };
  ownerGeneration++;
}

function markServer(): ServerMark {
  return { key: currentAuthStorageKey(), configGeneration: getServerConfigGeneration() };
}

function isSameServer(one: ServerMark, other: ServerMark): boolean {
  return one.key === other.key && one.configGeneration === other.configGeneration;
}
