/**
 * Credentials in a key-value store, stamped with the server they belong to; older layouts are migrated when they are read.
 */
import { z } from 'zod';
import { openKeyValueStore } from '@/platform/keyValueStore';
import { secureKey } from '@/platform/secureKey';
import {
  CREDENTIALS_KEY,
  currentAuthStorageScope,
  legacyAuthStorageKey,
  moreSpecificScope,
  scopeOfLegacyKey,
  scopesCompatible,
} from './authScope';
import { type AuthCredentials, AuthCredentialsSchema } from './credentials';

/** A common interface of the app's own store and the browser's storage. */
export type AuthStoreView = {
  get(key: string): string | undefined;
  set(key: string, value: string): void;
  delete(key: string): void;
  keys(): string[];
};

const ScopeStampSchema = z.object({ __serverScope: z.string().catch('') });

type StoredCredentials = { credentials: AuthCredentials; scope: string };

/** The phone's own store. Opened at each use, since its key is only there once the phone is unlocked. */
export function nativeAuthStore(): AuthStoreView {
  const store = openKeyValueStore('auth-credentials', { encryptionKey: () => secureKey('auth-credentials') });
  return { get: store.getString, set: store.set, delete: store.delete, keys: store.getAllKeys };
}

/** The browser's storage for the app's origin; null on phones and where the browser forbids it. */
export function browserAuthStore(): AuthStoreView | null {
  const storage = browserStorage();
  if (!storage) return null;
  return {
    get: (key) => storage.getItem(key) ?? undefined,
    set: (key, value) => storage.setItem(key, value),
    delete: (key) => storage.removeItem(key),
    keys: () =>
      Array.from({ length: storage.length }, (_, index) => storage.key(index)).filter((key) => key !== null),
  };
}

/** The record of the current server. One of another server stays where it is and is not returned. */
export function readCredentialsFromStore(store: AuthStoreView): AuthCredentials | null {
  const scope = currentAuthStorageScope();
  const text = store.get(CREDENTIALS_KEY);
  const stored = parseStoredCredentials(text);
  if (stored && scopesCompatible(stored.scope, scope)) return stored.credentials;

  const ownKey = legacyAuthStorageKey(scope);
  const own = parseStoredCredentials(store.get(ownKey));
  if (own) return promoteLegacyCredentials(store, ownKey, { ...own, scope });
  if (text) return null;

  let latest: (StoredCredentials & { key: string }) | null = null;
  for (const key of store.keys()) {
    const legacyScope = scopeOfLegacyKey(key);
    if (legacyScope === null || !scopesCompatible(legacyScope, scope)) continue;
    const found = parseStoredCredentials(store.get(key));
    if (found && (!latest || found.credentials.refreshExpiresAt > latest.credentials.refreshExpiresAt)) {
      latest = { credentials: found.credentials, scope: moreSpecificScope(legacyScope, scope), key };
    }
  }
  return latest && promoteLegacyCredentials(store, latest.key, latest);
}

export function writeCredentialsToStore(
  store: AuthStoreView,
  credentials: AuthCredentials,
  scope = currentAuthStorageScope(),
): void {
  store.set(CREDENTIALS_KEY, JSON.stringify({ ...credentials, __serverScope: scope }));
  store.delete(legacyAuthStorageKey(scope));
}

export function clearCredentialsFromStore(store: AuthStoreView): void {
  store.delete(CREDENTIALS_KEY);
  for (const key of store.keys()) {
    if (key.startsWith(`${CREDENTIALS_KEY}:`)) store.delete(key);
  }
}

function promoteLegacyCredentials(
  store: AuthStoreView,
  fromKey: string,
  { credentials, scope }: StoredCredentials,
): AuthCredentials {
  try {
    writeCredentialsToStore(store, credentials, scope);
    store.delete(fromKey);
  } catch {
    // In a full store the record stays where it was, and is found there again.
  }
  return credentials;
}

/** A text that is not a record with both tokens counts as no credentials. A missing stamp fits every server. */
export function parseStoredCredentials(text: string | null | undefined): StoredCredentials | null {
  try {
    const record: unknown = JSON.parse(text ?? 'null');
    const credentials = AuthCredentialsSchema.safeParse(record).data;
    return credentials ? { credentials, scope: ScopeStampSchema.parse(record).__serverScope } : null;
  } catch {
    return null;
  }
}

/** Whether a write failed for want of space. */
export function isQuotaError(error: unknown): boolean {
  const { name, message } = error instanceof Error ? error : { name: '', message: String(error) };
  return /quota/i.test(name) || /quota|not enough space|no space|disk is full|sqlite/i.test(message);
}

function browserStorage(): Storage | null {
  try {
    // Phones have a window without storage; a browser that forbids storage throws on the mere access.
    return typeof window === 'undefined' ? null : (window.localStorage ?? null);
  } catch {
    return null;
  }
}
