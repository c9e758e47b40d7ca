/** A text field of data from outside, such as a notification's. Null when it is missing, no text or blank. */
export function trimmedField(data: unknown, name: string): string | null {
  const value: unknown = typeof data === 'object' && data !== null ? Reflect.get(data, name) : null;
  return (typeof value === 'string' && value.trim()) || null;
}
