import { asJsonObject } from './json';

/** A text field of data from outside, such as a notification's. Null when it is missing, no text or blank. */
export function trimmedField(data: unknown, name: string): string | null {
  const value = asJsonObject(data)[name];
  return (typeof value === 'string' && value.trim()) || null;
}
