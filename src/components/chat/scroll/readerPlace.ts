/**
 * The reader's place in a document's list, independent of the list's size: the text that stands at the reading line.
 * Everything above it may get another height.
 */

/** Below a header that covers the list's top, from 0 at the top of the view to 1 at its bottom. */
export const READING_LINE = 0.3;

export type ReaderPlace = {
  rowId: string;
  /** Leads from the row to the innermost part at the reading line, as the position among its siblings at each level. */
  path: readonly number[];
  /** How much of that part is above the reading line, from 0 to 1. */
  share: number;
};

export function readerPlaceIn(list: HTMLElement): ReaderPlace | null {
  const line = readingLineOf(list);
  const row = rowAt(list, line);
  if (!row) return null;
  const path: number[] = [];
  let part: Element = row;
  for (let index = 0; index >= 0; ) {
    index = [...part.children].findIndex((child) => {
      const { top, bottom } = child.getBoundingClientRect();
      return top <= line && bottom > line;
    });
    const inner = part.children[index];
    if (!inner) break;
    path.push(index);
    part = inner;
  }
  const { top, height } = part.getBoundingClientRect();
  return {
    rowId: row.getAttribute('data-anchor-key') ?? '',
    path,
    share: height > 0 ? Math.max(0, line - top) / height : 0,
  };
}

/** Returns false, without scrolling, if the row is not rendered. */
export function scrollToPlace(list: HTMLElement, { rowId, path, share }: ReaderPlace): boolean {
  let part = list.querySelector(`[data-anchor-key="${CSS.escape(rowId)}"]`);
  if (!part) return false;
  for (const index of path) part = part.children[index] ?? part;
  const { top, height } = part.getBoundingClientRect();
  list.scrollTop += top + share * height - readingLineOf(list);
  return true;
}

/** The first row that ends below the line. This runs while the reader scrolls, so it measures only a few of the rows. */
function rowAt(list: HTMLElement, line: number): Element | null {
  const parts = list.querySelector('[data-anchor-key]')?.parentElement?.children;
  if (!parts) return null;
  let [from, to] = [0, parts.length];
  while (from < to) {
    const middle = Math.floor((from + to) / 2);
    if ((parts[middle]?.getBoundingClientRect().bottom ?? 0) > line) to = middle;
    else from = middle + 1;
  }
  // The list's header and footer stand beside the rows.
  let row = parts[from] ?? null;
  while (row && !row.hasAttribute('data-anchor-key')) row = row.nextElementSibling;
  return row;
}

export function readingLineOf(list: HTMLElement): number {
  return list.getBoundingClientRect().top + READING_LINE * list.clientHeight;
}
