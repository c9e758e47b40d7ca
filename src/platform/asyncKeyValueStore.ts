/** The asynchronous key-value store for large caches: IndexedDB in browsers, memory where there is none. */
export type AsyncKeyValueStore = {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
  multiRemove(keys: readonly string[]): Promise<void>;
  getAllKeys(): Promise<string[]>;
};

const DATABASE_NAME = 'async-store';
const TABLE_NAME = 'values';

/**
 * Chosen once, as the module loads. The `typeof` test doesn't throw where the name `indexedDB` is
 * undefined, as in Node.
 */
export const asyncKeyValueStore: AsyncKeyValueStore =
  typeof indexedDB === 'undefined' ? createMemoryAsyncStore() : createIndexedDbStore();

/**
 * Each call makes a map of its own, so two stores share nothing and the values last as long as
 * their store.
 */
export function createMemoryAsyncStore(): AsyncKeyValueStore {
  const values = new Map<string, string>();
  return {
    getItem: async (key) => values.get(key) ?? null,
    setItem: async (key, value) => {
      values.set(key, value);
    },
    removeItem: async (key) => {
      values.delete(key);
    },
    multiRemove: async (keys) => {
      for (const key of keys) values.delete(key);
    },
    getAllKeys: async () => [...values.keys()],
  };
}

function createIndexedDbStore(): AsyncKeyValueStore {
  // The promise is kept, not the finished connection, so calls that arrive while the database is
  // still opening share one request.
  let database: Promise<IDBDatabase> | null = null;

  const open = () => {
    database ??= new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(DATABASE_NAME, 1);
      // Runs when the browser has no database of this name yet. The table gets no key path, so
      // every `put` must pass its key as the second argument.
      request.onupgradeneeded = () => request.result.createObjectStore(TABLE_NAME);
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    }).catch((error) => {
      // The next call may succeed (the user freed space, another tab closed).
      database = null;
      // Thrown again so that the calls already waiting for this attempt fail instead of receiving
      // no database.
      throw error;
    });
    return database;
  };

  // Runs one request in its own transaction and resolves when the transaction completes, not when
  // the request succeeds, so a write that is rolled back is never reported as done. A failed
  // request aborts the transaction and thus arrives through `onabort`.
  const run = async <T>(
    mode: IDBTransactionMode,
    act: (table: IDBObjectStore) => IDBRequest<T>,
  ): Promise<T> => {
    const transaction = (await open()).transaction(TABLE_NAME, mode);
    return new Promise<T>((resolve, reject) => {
      // The request must follow the opening of the transaction without an `await` between them,
      // because an idle transaction commits by itself.
      const request = act(transaction.objectStore(TABLE_NAME));
      transaction.oncomplete = () => resolve(request.result);
      transaction.onabort = () => reject(transaction.error ?? request.error);
    });
  };

  return {
    getItem: async (key) => {
      const value: unknown = await run('readonly', (table) => table.get(key));
      return typeof value === 'string' ? value : null;
    },
    setItem: async (key, value) => {
      await run('readwrite', (table) => table.put(value, key));
    },
    removeItem: async (key) => {
      await run('readwrite', (table) => table.delete(key));
    },
    multiRemove: async (keys) => {
      if (keys.length === 0) return;
      // One transaction for the whole list: either all keys are removed or, if it aborts, none.
      const transaction = (await open()).transaction(TABLE_NAME, 'readwrite');
      const table = transaction.objectStore(TABLE_NAME);
      await new Promise<void>((resolve, reject) => {
        transaction.oncomplete = () => resolve();
        transaction.onabort = () => reject(transaction.error);
        for (const key of keys) table.delete(key);
      });
    },
    getAllKeys: async () => (await run('readonly', (table) => table.getAllKeys())).map(String),
  };
}
