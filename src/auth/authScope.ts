/** Which server stored credentials belong to, and the keys under which they are stored. */
import { getServerUrl } from '@/sync/server/serverConfig';

export const CREDENTIALS_KEY = 'auth_credentials_v2';

const LOCAL_ONLY = 'local-only';

export function currentAuthStorageScope(): string {
  const serverUrl = getServerUrl().trim();
  try {
    const { protocol, host } = new URL(serverUrl);
    return `${protocol}//${host}`.toLowerCase();
  } catch {
    return serverUrl.toLowerCase() || LOCAL_ONLY;
  }
}

/** A scope without a server is compatible with every other one. */
export function scopesCompatible(one: string, other: string): boolean {
  return one === other || !isResolvable(one) || !isResolvable(other);
}

/** Of two compatible scopes the one that names a server, if any does. */
export function moreSpecificScope(one: string, other: string): string {
  return isResolvable(one) ? one : other;
}

/** Identifies the copy in memory. No store uses this key. */
export function currentAuthStorageKey(): string {
  return `${CREDENTIALS_KEY}@${currentAuthStorageScope()}`;
}

/** An earlier layout kept one record for each server. */
export function legacyAuthStorageKey(scope: string): string {
  return `${CREDENTIALS_KEY}:${encodeURIComponent(scope)}`;
}

/** The scope of an earlier layout's key, or null for any other key. */
export function scopeOfLegacyKey(key: string): string | null {
  const prefix = `${CREDENTIALS_KEY}:`;
  if (!key.startsWith(prefix)) return null;
  try {
    return decodeURIComponent(key.slice(prefix.length));
  } catch {
    return null;
  }
}

function isResolvable(scope: string): boolean {
  return scope !== '' && scope !== LOCAL_ONLY;
}
