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
  const row = [...list.querySelectorAll<HTMLElement>('[data-anchor-key]')].find(
    (candidate) => candidate.getBoundingClientRect().bottom > line,
  );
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
    rowId: row.dataset.anchorKey ?? '',
    path,
    share: height > 0 ? Math.max(0, line - top) / height : 0,
  };
}

/** Does nothing if the row is not rendered. */
export function scrollToPlace(list: HTMLElement, { rowId, path, share }: ReaderPlace): void {
  let part = list.querySelector(`[data-anchor-key="${CSS.escape(rowId)}"]`);
  if (!part) return;
  for (const index of path) part = part.children[index] ?? part;
  const { top, height } = part.getBoundingClientRect();
  list.scrollTop += top + share * height - readingLineOf(list);
}

function readingLineOf(list: HTMLElement): number {
  return list.getBoundingClientRect().top + READING_LINE * list.clientHeight;
}
