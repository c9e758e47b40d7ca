/** A random key of this installation, kept in the phone's secure storage and read synchronously. */
import { getItem, setItem } from 'expo-secure-store';
import { createKeyText } from './secureKey.shared';

const held = new Map<string, string>();

export function secureKey(name: string): string {
  const key = held.get(name) ?? getItem(name) ?? createKeyText();
  if (!held.has(name)) setItem(name, key);
  held.set(name, key);
  return key;
}
