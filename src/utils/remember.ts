import { plainDataEqual } from './plainDataEqual';

/** Derives a value once from each object it is asked for, and forgets it with that object. */
export function rememberEach<Source extends object, Value>(
  derive: (source: Source) => Value,
): (source: Source) => Value {
  const known = new WeakMap<Source, { value: Value }>();
  return (source) => {
    let held = known.get(source);
    if (!held) {
      held = { value: derive(source) };
      known.set(source, held);
    }
    return held.value;
  };
}

/**
 * Derives a value anew only when an argument has changed, and keeps the last one while the new one says the same. For what
 * is read of a store at each of its changes.
 */
export function rememberLast<Args extends readonly unknown[], Value>(
  derive: (...args: Args) => Value,
): (...args: Args) => Value {
  let held: { args: Args; value: Value } | null = null;
  return (...args) => {
    if (held && args.every((arg, index) => arg === held?.args[index])) return held.value;
    const value = derive(...args);
    held = { args, value: held && plainDataEqual(held.value, value) ? held.value : value };
    return held.value;
  };
}
