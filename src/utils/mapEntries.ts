/** Changes to maps that are never changed in place. */

export function withEntry<K, V>(map: ReadonlyMap<K, V>, key: K, value: V): ReadonlyMap<K, V> {
  return new Map(map).set(key, value);
}

/** Counts one more or one less for the key, which goes once nothing is left of its count. */
export function withCount<K>(counts: ReadonlyMap<K, number>, key: K, step: 1 | -1): ReadonlyMap<K, number> {
  const count = (counts.get(key) ?? 0) + step;
  return count > 0 ? withEntry(counts, key, count) : withoutEntry(counts, key);
}

/** The same map when it lacks the key. */
export function withoutEntry<K, V>(map: ReadonlyMap<K, V>, key: K): ReadonlyMap<K, V> {
  if (!map.has(key)) return map;
  const rest = new Map(map);
  rest.delete(key);
  return rest;
}
