/** Records and a browser storage for the tests of this room. */
import type { AuthCredentials } from './credentials';

export function credentialsOf(userId: string, changes: Partial<AuthCredentials> = {}): AuthCredentials {
  const accessToken = changes.accessToken ?? `access-${userId}`;
  return {
    accessToken,
    refreshToken: `refresh-${userId}`,
    accessExpiresAt: Date.now() + 3_600_000,
    refreshExpiresAt: Date.now() + 86_400_000,
    userId,
    machineId: 'installation',
    ...changes,
    token: accessToken,
  };
}

export function hostAnswerOf(credentials: AuthCredentials) {
  return {
    accessToken: credentials.accessToken,
    refreshToken: credentials.refreshToken,
    userId: credentials.userId,
    accessExpiresAtMs: credentials.accessExpiresAt,
    refreshExpiresAtMs: credentials.refreshExpiresAt,
    machineId: credentials.machineId ?? null,
  };
}

/** A page's storage that holds at most `room` keys. */
export function pageStorage(room = Number.POSITIVE_INFINITY): Storage {
  const values = new Map<string, string>();
  return {
    get length() {
      return values.size;
    },
    key: (index) => [...values.keys()][index] ?? null,
    getItem: (key) => values.get(key) ?? null,
    setItem: (key, value) => {
      if (!values.has(key) && values.size >= room) throw new DOMException('full', 'QuotaExceededError');
      values.set(key, value);
    },
    removeItem: (key) => {
      values.delete(key);
    },
    clear: () => values.clear(),
  };
}
