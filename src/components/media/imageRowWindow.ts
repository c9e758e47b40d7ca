/** Which images of a horizontal row to mount, and whether the row continues beyond its edges. */
const CHAT_IMAGE_ROW_PREFETCH = 1;

type ImageRow = {
  count: number;
  offset: number;
  viewport: number;
  cell: number;
  gap: number;
  prefetch?: number;
};

/** The range includes both ends. */
export function imageRowWindow(row: ImageRow): { first: number; last: number } | null {
  if (row.count <= 0 || row.cell <= 0) return null;
  const end = row.count - 1;
  const stride = row.cell + Math.max(0, row.gap);
  const offset = Math.max(0, row.offset);
  const prefetch = Math.max(0, row.prefetch ?? CHAT_IMAGE_ROW_PREFETCH);
  const first = Math.min(end, Math.floor(offset / stride));
  const last = Math.max(first, Math.ceil((offset + Math.max(0, row.viewport)) / stride) - 1);
  return { first: Math.max(0, first - prefetch), last: Math.min(end, last + prefetch) };
}

export function imageRowEdges(
  offset: number,
  viewport: number,
  contentWidth: number,
): { left: boolean; right: boolean } {
  return { left: offset > 1, right: offset + viewport < contentWidth - 1 };
}
