import { type KeyValueStore, openKeyValueStore } from '@/platform/keyValueStore';

/** Opens a named store on first use. A store that failed to open stays null for the rest of the run. */
export function openStoreOnce(id: string): () => KeyValueStore | null {
  let store: KeyValueStore | null | undefined;
  return () => {
    if (store === undefined) {
      try {
        store = openKeyValueStore(id);
      } catch {
        store = null;
      }
    }
    return store;
  };
}

/** For caches, which never report a failure: an operation that fails returns undefined. */
export function quietStore(id: string): <R>(act: (store: KeyValueStore) => R) => R | undefined {
  const open = openStoreOnce(id);
  return (act) => {
    try {
      const store = open();
      return store ? act(store) : undefined;
    } catch {
      return undefined;
    }
  };
}
