/**
 * Named synchronous key-value stores of texts and numbers. Browsers keep them in `localStorage`, each
 * key behind its store's name; where there is none (Node), they live in memory.
 */
import { onStorageChange } from './storageChanges';

export type KeyValueStore = {
  getString(key: string): string | undefined;
  getNumber(key: string): number | undefined;
  /** Throws when the store is full. */
  set(key: string, value: string | number): void;
  delete(key: string): void;
  getAllKeys(): string[];
  clearAll(): void;
};

export type KeyValueStoreOptions = {
  /** Phones encrypt the whole store with this key; a browser has nowhere safer to keep a key than the data. */
  encryptionKey?: () => string;
};

type TextStorage = Pick<Storage, 'getItem' | 'setItem' | 'removeItem' | 'key' | 'length'>;

const stores = new Map<string, KeyValueStore>();

export function openKeyValueStore(id: string, _options?: KeyValueStoreOptions): KeyValueStore {
  const open = stores.get(id) ?? createStore(id);
  stores.set(id, open);
  return open;
}

export const defaultKeyValueStore = openKeyValueStore('default');

/** Calls back whenever another window of the same browser changes the key, for as long as the app runs. */
export function onChangeElsewhere(id: string, key: string, listener: () => void): void {
  onStorageChange(`${id}/${key}`, listener);
}

function createStore(id: string): KeyValueStore {
  const storage = browserStorage() ?? memoryStorage();
  const prefix = `${id}/`;
  const keys = () => {
    const found: string[] = [];
    for (let index = 0; index < storage.length; index++) {
      const key = storage.key(index);
      if (key?.startsWith(prefix)) found.push(key.slice(prefix.length));
    }
    return found;
  };
  // The first character distinguishes texts from numbers, so that "1" and 1 stay two different values.
  const read = (key: string, kind: 's' | 'n') => {
    const stored = storage.getItem(prefix + key);
    return stored?.[0] === kind ? stored.slice(1) : undefined;
  };
  return {
    getString: (key) => read(key, 's'),
    getNumber: (key) => {
      const text = read(key, 'n');
      return text === undefined ? undefined : Number(text);
    },
    set: (key, value) => storage.setItem(prefix + key, (typeof value === 'string' ? 's' : 'n') + value),
    delete: (key) => storage.removeItem(prefix + key),
    getAllKeys: keys,
    clearAll: () => {
      for (const key of keys()) storage.removeItem(prefix + key);
    },
  };
}

function browserStorage(): TextStorage | null {
  try {
    // A browser that forbids storage throws on the mere access.
    return typeof window === 'undefined' ? null : window.localStorage;
  } catch {
    return null;
  }
}

function memoryStorage(): TextStorage {
  const values = new Map<string, string>();
  return {
    get length() {
      return values.size;
    },
    key: (index) => [...values.keys()][index] ?? null,
    getItem: (key) => values.get(key) ?? null,
    setItem: (key, value) => {
      values.set(key, value);
    },
    removeItem: (key) => {
      values.delete(key);
    },
  };
}
