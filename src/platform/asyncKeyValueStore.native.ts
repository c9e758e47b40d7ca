/** The asynchronous store on phones: a synchronous store of its own, behind promises. */
import type { AsyncKeyValueStore } from './asyncKeyValueStore';
import { openKeyValueStore } from './keyValueStore';

export type { AsyncKeyValueStore };

const file = openKeyValueStore('async-store');

export const asyncKeyValueStore: AsyncKeyValueStore = {
  getItem: async (key) => file.getString(key) ?? null,
  setItem: async (key, value) => file.set(key, value),
  removeItem: async (key) => file.delete(key),
  multiRemove: async (keys) => {
    for (const key of keys) file.delete(key);
  },
  getAllKeys: async () => file.getAllKeys(),
};
