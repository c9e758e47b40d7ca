/** Keeps the reader's place when rows are put above it: rows on screen are noted, and how far they moved is made up for. */

/** Several, since the topmost may be a tool group that merges with the older page and takes another key. */
export const PREPEND_ANCHOR_CANDIDATES = 8;
/** A smaller shift is rounding. */
export const PREPEND_SHIFT_MIN_PX = 1;

export type PrependAnchor = { key: string; top: number };
export type AnchorCandidate = PrependAnchor & { height: number };

/** A row's top as it is now; null when that is not known. */
export type TopOfRow = (key: string) => number | null;

export function capturePrependAnchors(
  candidates: readonly AnchorCandidate[],
  viewportTop: number,
): PrependAnchor[] {
  return candidates
    .filter(({ top, height }) => height > 0 && top + height > viewportTop)
    .sort((a, b) => a.top - b.top)
    .slice(0, PREPEND_ANCHOR_CANDIDATES)
    .map(({ key, top }) => ({ key, top }));
}

export function prependShift(anchor: PrependAnchor, newTop: number | null): number | null {
  return newTop !== null && Number.isFinite(newTop) ? newTop - anchor.top : null;
}

export function resolvePrependShift(
  anchors: readonly PrependAnchor[],
  topOf: TopOfRow,
): { key: string; shift: number } | null {
  for (const anchor of anchors) {
    const shift = prependShift(anchor, topOf(anchor.key));
    if (shift !== null) return { key: anchor.key, shift };
  }
  return null;
}
