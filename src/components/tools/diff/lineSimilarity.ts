/** How much two changed lines resemble each other, so that a line that was rewritten shows which words changed. */
import { commonEnds } from './textDiff';

export const INLINE_PAIR_MIN_SIMILARITY = 0.3;

const COMMON_SUBSTRING_MIN_CHARS = 3;

/** Longer lines are compared by their ends only: the time for common substrings grows with the square of the length. */
const CLOSE_COMPARISON_MAX_CHARS = 200;

/** The place in `candidates` of the line that resembles this one most, the first of equals; -1 when none does. */
export function findBestMatch(line: string, candidates: readonly string[]): number {
  let best = -1;
  let highest = INLINE_PAIR_MIN_SIMILARITY;
  for (const [at, candidate] of candidates.entries()) {
    const similarity = calculateSimilarity(candidate, line);
    if (similarity <= highest) continue;
    best = at;
    highest = similarity;
  }
  return best;
}

/**
 * A value from 0: the mean of the characters in the same place and of those in common substrings, as shares of the
 * longer line.
 */
export function calculateSimilarity(a: string, b: string): number {
  if (a === b) return 1;
  if (!a || !b) return 0;
  const longer = Math.max(a.length, b.length);
  if (longer > CLOSE_COMPARISON_MAX_CHARS) {
    const { start, end } = commonEnds(a, b);
    return (start + end) / longer;
  }
  let inPlace = 0;
  for (let at = Math.min(a.length, b.length) - 1; at >= 0; at--) if (a[at] === b[at]) inPlace++;
  const anywhere = findCommonSubstrings(a, b).reduce((sum, piece) => sum + piece.length, 0);
  return (inPlace + anywhere) / longer / 2;
}

/** What both lines have in common, longest first, without substrings of a longer common piece. */
export function findCommonSubstrings(a: string, b: string): string[] {
  const pieces: string[] = [];
  // Length of the common piece that begins at `start`. The next start keeps all but its first character, which is
  // known to be in `b` too: each search goes on where the last one ended.
  let length = 0;
  for (let start = 0; start < a.length; start++) {
    const carried = Math.max(length - 1, 0);
    length = Math.max(carried, COMMON_SUBSTRING_MIN_CHARS - 1);
    while (start + length < a.length) {
      const found = b.indexOf(a.slice(start, start + length + 1));
      if (found < 0) break;
      do length++;
      while (start + length < a.length && a[start + length] === b[found + length]);
    }
    if (length < COMMON_SUBSTRING_MIN_CHARS) length = 0;
    else if (length > carried) pieces.push(a.slice(start, start + length));
  }
  const kept: string[] = [];
  for (const piece of pieces.sort((one, other) => other.length - one.length)) {
    if (!kept.some((longer) => longer.includes(piece))) kept.push(piece);
  }
  return kept;
}
