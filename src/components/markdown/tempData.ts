/** Hands a value to another screen by a short key, where the value itself is too long or too private for an address. */
import { randomUUID } from '@/utils/randomUUID';

const KEPT_MS = 15 * 60_000;

const values = new Map<string, unknown>();

export function storeTempData(value: unknown): string {
  const key = randomUUID();
  values.set(key, value);
  setTimeout(() => values.delete(key), KEPT_MS);
  return key;
}

/** Gives each value once. React may run an effect twice: read it in the event that opens the screen, or keep it. */
export function getTempData(key: string): unknown {
  const value = values.get(key);
  values.delete(key);
  return value ?? null;
}
