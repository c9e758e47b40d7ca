/** The named key-value stores on phones: one MMKV file for each name. */
import { createMMKV } from 'react-native-mmkv';
import type { KeyValueStore, KeyValueStoreOptions } from './keyValueStore';

export type { KeyValueStore, KeyValueStoreOptions };

const stores = new Map<string, KeyValueStore>();

export function openKeyValueStore(id: string, options: KeyValueStoreOptions = {}): KeyValueStore {
  const open = stores.get(id);
  if (open) return open;
  const encryptionKey = options.encryptionKey?.();
  const file = createMMKV(encryptionKey ? { id, encryptionKey, encryptionType: 'AES-256' } : { id });
  const store: KeyValueStore = {
    getString: (key) => file.getString(key),
    getNumber: (key) => file.getNumber(key),
    set: (key, value) => file.set(key, value),
    delete: (key) => {
      file.remove(key);
    },
    getAllKeys: () => file.getAllKeys(),
    clearAll: () => file.clearAll(),
  };
  stores.set(id, store);
  return store;
}

export const defaultKeyValueStore = openKeyValueStore('default');

/** Does nothing, since an app on a phone has one window. */
export function onChangeElsewhere(_id: string, _key: string, _listener: () => void): void {}
