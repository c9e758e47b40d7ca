/**
 * A random key of this installation, 32 characters, read synchronously. A browser has no secure storage:
 * its key lies beside the data that it encrypts and protects nothing from someone who reads both.
 */
import { openKeyValueStore } from './keyValueStore';
import { createKeyText } from './secureKey.shared';

export function secureKey(name: string): string {
  const store = openKeyValueStore('secure-keys');
  const stored = store.getString(name);
  if (stored) return stored;
  const created = createKeyText();
  store.set(name, created);
  return created;
}
