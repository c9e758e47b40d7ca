/** Secret texts of this device. A browser has no safe place for them, so there they last until the page closes. */
import type { KeyValueStore } from './keyValueStore';

export type SecretStore = Pick<KeyValueStore, 'getString' | 'set' | 'delete'>;

const values = new Map<string, string>();

export function openSecretStore(): SecretStore {
  return {
    getString: (key) => values.get(key),
    set: (key, value) => void values.set(key, String(value)),
    delete: (key) => void values.delete(key),
  };
}
