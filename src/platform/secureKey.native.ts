/** A random key of this installation, kept in the phone's secure storage and read synchronously. */
import { AFTER_FIRST_UNLOCK, getItem, setItem } from 'expo-secure-store';
import { createKeyText } from './secureKey.shared';

const keys = new Map<string, string>();

// A push can start the app while the phone is locked; it must still read its settings and credentials.
const OPTIONS = { keychainAccessible: AFTER_FIRST_UNLOCK };

export function secureKey(name: string): string {
  const known = keys.get(name) ?? getItem(name, OPTIONS);
  const key = known ?? createKeyText();
  if (known === null || known === undefined) setItem(name, key, OPTIONS);
  keys.set(name, key);
  return key;
}
