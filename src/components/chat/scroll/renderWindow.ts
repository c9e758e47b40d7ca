/**
 * A document renders a conversation's newest rows first and adds older ones a few at a time, so that no task is long.
 */

export const CHAT_LIST_WEB_INITIAL_ROWS = 8;
export const CHAT_LIST_WEB_GROW_CHUNK = 4;

export const ALL_ROWS = Number.POSITIVE_INFINITY;

type Rows = readonly { id: string }[];

export function grownRenderCount(count: number, total: number): number {
  const grown = count + CHAT_LIST_WEB_GROW_CHUNK;
  return grown >= total ? ALL_ROWS : grown;
}

/**
 * How many of the newest rows to render after the rows have changed: all that were rendered stay, and those above them
 * follow a few at a time. The last row is in every list, so it can't show where the old ones are.
 */
export function resolveRenderCount(rows: Rows, renderedBefore: Rows): number {
  const renderedIds = new Set(renderedBefore.slice(0, -1).map(({ id }) => id));
  const first = rows.findIndex(({ id }) => renderedIds.has(id));
  if (first >= 0) return grownRenderCount(rows.length - first, rows.length);
  return rows.length > CHAT_LIST_WEB_INITIAL_ROWS ? CHAT_LIST_WEB_INITIAL_ROWS : ALL_ROWS;
}

export function sliceRenderTail<Row>(rows: readonly Row[], count: number): readonly Row[] {
  return rows.length <= count ? rows : rows.slice(-count);
}
