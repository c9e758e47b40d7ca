/** What the stored records share: frozen defaults, and defaults laid under a change. */

export function deepFreeze<T>(value: T): Readonly<T> {
  if (typeof value === 'object' && value !== null) {
    for (const part of Object.values(value)) deepFreeze(part);
    Object.freeze(value);
  }
  return value;
}

/** A field that the record lacks, or holds as undefined, has its default. */
export function withDefaults<T extends object>(defaults: T, record: Partial<T>): T {
  const filled: T = { ...defaults, ...record };
  for (const key in defaults) {
    if (filled[key] === undefined) filled[key] = defaults[key];
  }
  return filled;
}
