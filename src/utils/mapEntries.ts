/** Changes to maps that are never changed in place. */

export function withEntry<K, V>(map: ReadonlyMap<K, V>, key: K, value: V): ReadonlyMap<K, V> {
  return new Map(map).set(key, value);
}

/** Adds the step to the key's count. The key is removed when its count reaches 0. */
export function withCount<K>(counts: ReadonlyMap<K, number>, key: K, step: 1 | -1): ReadonlyMap<K, number> {
  const count = (counts.get(key) ?? 0) + step;
  return count > 0 ? withEntry(counts, key, count) : withoutEntry(counts, key);
}

/** Returns the same map if it doesn't contain the key. */
export function withoutEntry<K, V>(map: ReadonlyMap<K, V>, key: K): ReadonlyMap<K, V> {
  if (!map.has(key)) return map;
  const rest = new Map(map);
  rest.delete(key);
  return rest;
}

/** The keys whose values were set, replaced or removed. */
export function changedKeys<K, V>(map: ReadonlyMap<K, V>, before: ReadonlyMap<K, V>): K[] {
  return [...new Set([...map.keys(), ...before.keys()])].filter((key) => map.get(key) !== before.get(key));
}
