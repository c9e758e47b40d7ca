/** Completes the text of a broken stream with the text that the upload of the same sound gave. */
import { joinSegmentTexts } from './joinSegmentTexts';

/** Punctuation, symbols and white space: two recognitions of the same words differ in them. */
const MARK = /^[\p{P}\p{S}\s]$/u;
const LEADING_MARKS = /^[\p{P}\p{S}\s]+/u;
const TRAILING_MARK = /[\p{P}\p{S}\s]$/u;

const WINDOW_MAX = 8;
const WINDOW_MIN = 2;

/**
 * The shown text stays as it is, and only what follows it is added. Where the two can't be brought together, the uploaded
 * text replaces it: it covers all that was said.
 */
export function mergeStreamedWithUpload(streamed: string, uploaded: string): string {
  const shown = streamed.trim();
  const full = uploaded.trim();
  if (!shown || !full) return shown || full;

  const shownLetters = lettersOf(shown).map(({ letter }) => letter);
  const fullLetters = lettersOf(full);
  const letters = fullLetters.map(({ letter }) => letter);
  const length = shownLetters.length;

  for (let size = Math.min(WINDOW_MAX, length); size >= Math.min(WINDOW_MIN, length) && size > 0; size -= 1) {
    const end = matchNear(letters, shownLetters.slice(-size), length);
    if (end === null) continue;
    const rest = full.slice(fullLetters[end - 1]?.endsAt);
    return joinSegmentTexts([shown, TRAILING_MARK.test(shown) ? rest.replace(LEADING_MARKS, '') : rest]);
  }
  return full;
}

/** `endsAt` is a place in the text itself: lowercasing can change lengths. */
function lettersOf(text: string): { letter: string; endsAt: number }[] {
  let endsAt = 0;
  return [...text].flatMap((character) => {
    endsAt += character.length;
    return MARK.test(character) ? [] : [{ letter: character.toLowerCase(), endsAt }];
  });
}

/**
 * The end of the occurrence of `tail` that lies closest to `expected`. Both texts begin at the same moment, so a
 * distant match is another occurrence of the same letters, and would lose what was said in between.
 */
function matchNear(letters: readonly string[], tail: readonly string[], expected: number): number | null {
  const reach = WINDOW_MAX + expected / 10;
  let best: number | null = null;
  for (let end = tail.length; end <= letters.length; end += 1) {
    const distance = Math.abs(end - expected);
    if (distance > reach || (best !== null && distance >= Math.abs(best - expected))) continue;
    if (tail.every((letter, at) => letters[end - tail.length + at] === letter)) best = end;
  }
  return best;
}
