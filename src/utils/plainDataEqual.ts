type PlainRecord = Readonly<Record<string, unknown>>;

/**
 * Deep equality of JSON-like data. Anything but a list or a plain object equals only itself. Also serves as the second
 * argument of `memo`, for a view of data that is parsed again each time.
 */
export function plainDataEqual(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (Array.isArray(a)) return Array.isArray(b) && listsEqual(a, b);
  return isPlainRecord(a) && isPlainRecord(b) && recordsEqual(a, b);
}

function isPlainRecord(value: unknown): value is PlainRecord {
  if (typeof value !== 'object' || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

function listsEqual(a: readonly unknown[], b: readonly unknown[]): boolean {
  if (a.length !== b.length) return false;
  for (let index = 0; index < a.length; index++) {
    if (!plainDataEqual(a[index], b[index])) return false;
  }
  return true;
}

function recordsEqual(a: PlainRecord, b: PlainRecord): boolean {
  let surplus = 0;
  for (const key in a) {
    if (!Object.hasOwn(b, key) || !plainDataEqual(a[key], b[key])) return false;
    surplus++;
  }
  for (const _ in b) surplus--;
  return surplus === 0;
}
