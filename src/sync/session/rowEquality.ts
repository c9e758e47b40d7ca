/**
 * Tells whether a session's row brings anything new. Rows that don't are kept as they are, so that no screen
 * draws again; each refresh of the list asks for thousands of them.
 */
import { type GoalState, goalStateEqual } from './goalState';

type PlainRecord = Readonly<Record<string, unknown>>;
type Row = PlainRecord & { goal?: GoalState | null };

/** Deep equality of JSON-like data. Whatever is neither a list nor a bare record equals only itself. */
export function plainDataEqual(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (Array.isArray(a)) return Array.isArray(b) && listsEqual(a, b);
  return isPlainRecord(a) && isPlainRecord(b) && recordsEqual(a, b);
}

/** Whether `next` differs in anything but the time of its last sign of life. */
export function sessionRowChanged(previous: Row | null | undefined, next: Row): boolean {
  if (!previous) return true;
  if (previous === next) return false;
  for (const key in next) {
    if (fieldChanged(key, previous, next)) return true;
  }
  for (const key in previous) {
    if (!(key in next) && fieldChanged(key, previous, next)) return true;
  }
  return false;
}

function fieldChanged(key: string, previous: Row, next: Row): boolean {
  if (key === 'activeAt') return false;
  if (key === 'goal') return !goalStateEqual(previous.goal, next.goal);
  return !plainDataEqual(previous[key], next[key]);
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
