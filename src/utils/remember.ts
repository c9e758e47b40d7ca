import { plainDataEqual } from './plainDataEqual';

/** Derives a value once from each object, and drops it when the object is garbage-collected. */
export function rememberEach<Source extends object, Value>(
  derive: (source: Source) => Value,
): (source: Source) => Value {
  const known = new WeakMap<Source, { value: Value }>();
  return (source) => {
    let entry = known.get(source);
    if (!entry) {
      entry = { value: derive(source) };
      known.set(source, entry);
    }
    return entry.value;
  };
}

/**
 * Derives a value again only when an argument has changed, and returns the previous one while the new one is equal. For
 * selectors that run at every change of a store.
 */
export function rememberLast<Args extends readonly unknown[], Value>(
  derive: (...args: Args) => Value,
): (...args: Args) => Value {
  let last: { args: Args; value: Value } | null = null;
  return (...args) => {
    if (last && args.every((arg, index) => arg === last?.args[index])) return last.value;
    const value = derive(...args);
    last = { args, value: last && plainDataEqual(last.value, value) ? last.value : value };
    return last.value;
  };
}
