/** Offsets into a message's plain text. A platform may report the ends in either order. */
export type SelectionRange = { start: number; end: number };

export function orderedRange({ start, end }: SelectionRange): SelectionRange {
  return { start: Math.min(start, end), end: Math.max(start, end) };
}

export function clampRange(range: SelectionRange, length: number): SelectionRange {
  const start = Math.max(0, Math.min(length, range.start));
  return { start, end: Math.max(start, Math.min(length, range.end)) };
}

export function sameRange(a: SelectionRange, b: SelectionRange): boolean {
  return a.start === b.start && a.end === b.end;
}
