import { useMemo } from 'react';

export type KeyPart = string | number | boolean | null | undefined;

/** Everything that a state belongs to. Keys are compared by value, so a list may be written inline. */
export type StateKey = string | number | readonly KeyPart[];

/** An object that lives as long as its key. The render that brings another key already gets a new one. */
export function useKeyedInstance<Instance>(
  key: StateKey | null | undefined,
  create: () => Instance,
): Instance {
  // The compiler would memoise by `create`, and hand the old key's instance to the new key.
  'use no memo';
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key's value alone decides
  return useMemo(create, [keyId(key)]);
}

/** Equal keys have the same id. */
export function keyId(key: StateKey | null | undefined): string {
  return JSON.stringify(key ?? null);
}

export function isKeySet<Key extends StateKey>(key: Key | null | undefined): key is Key {
  return key !== null && key !== undefined && key !== '';
}
