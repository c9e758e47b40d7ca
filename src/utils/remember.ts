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
