/** Which lines of a long text have been on screen. Places are in points from the text's top. */

export type Stretch = readonly [from: number, to: number];

/**
 * What was on screen from one look to the next. Null after a jump: what flew past can't have been read, and where it
 * ended counts from the next look on.
 */
export function shownBetween(before: Stretch | null, now: Stretch): Stretch | null {
  if (!before || Math.max(before[0], now[0]) >= Math.min(before[1], now[1])) return null;
  return [Math.min(before[0], now[0]), Math.max(before[1], now[1])];
}

/** Returns the stretches in order, those that touch each other as one. */
export function withStretch(seen: readonly Stretch[], added: Stretch): readonly Stretch[] {
  if (seen.some(([from, to]) => from <= added[0] && added[1] <= to)) return seen;
  const isApart = ([from, to]: Stretch) => to < added[0] || added[1] < from;
  const joined = [added, ...seen.filter((stretch) => !isApart(stretch))];
  const from = Math.min(...joined.map((stretch) => stretch[0]));
  const to = Math.max(...joined.map((stretch) => stretch[1]));
  return [...seen.filter(isApart), [from, to] as const].sort((a, b) => a[0] - b[0]);
}

/** How many whole lines lie between the stretches and around them. */
export function linesOutside(seen: readonly Stretch[], height: number, lineHeight: number): number {
  let lines = 0;
  let end = 0;
  for (const [from, to] of [...seen, [height, height] as const]) {
    lines += Math.max(0, Math.floor((Math.min(from, height) - end) / lineHeight));
    end = Math.max(end, to);
  }
  return lines;
}
