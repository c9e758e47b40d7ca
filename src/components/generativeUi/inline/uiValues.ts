/** How values that an agent wrote are read. */

export function asNum(_value: unknown, fallback = 0): number {
  return fallback;
}
