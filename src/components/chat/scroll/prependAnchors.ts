/**
 * Keeps the reader's place when rows are added above it: remembers where visible rows are, and computes how far they
 * moved.
 */

/** More than one, since the topmost row may be a tool group that merges with the older page and gets another key. */
export const PREPEND_ANCHOR_CANDIDATES = 8;
/** A smaller shift is rounding. */
export const PREPEND_SHIFT_MIN_PX = 1;

export type PrependAnchor = { key: string; top: number };
export type AnchorCandidate = PrependAnchor & { height: number };

/** Returns a row's current top, or null if it is unknown. */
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
