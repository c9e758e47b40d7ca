import { type KeyValueStore, openKeyValueStore } from '@/platform/keyValueStore';

/** Opens a named store when it is first asked for; a store that failed to open counts as none for the rest of the run. */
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

/** For caches, which never report a failure: what cannot be done on the store answers nothing. */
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
