/**
 * Finds texts that contain what was typed, or nearly so: every third character may be wrong. It answers while a person
 * types, also among tens of thousands of texts.
 */

export type FuzzyField<Item> = { weight: number; text: (item: Item) => string | undefined };

export type FuzzyIndex<Item> = {
  /** Best first. The words of a query, apart by blanks, must all be found; each in any field, and anywhere in it. */
  search(query: string, limit: number): Item[];
};

export type FuzzyOptions = {
  /** The share of a word that may be wrong, from 0 to 1. */
  threshold?: number;
};

const DEFAULT_THRESHOLD = 0.3;
/** More would let a long word match nearly everything, and take long to find out. */
const MAX_ERRORS = 3;
/** As many as there are bits to remember them in. */
const MAX_INEXACT_LENGTH = 31;

type Word = { text: string; errors: number; pieces: readonly string[]; masks: ReadonlyMap<number, number> };

/** How many errors a word has in a text, or -1 when there are too many. */
type Match = (word: Word, text: string) => number;

export function createFuzzyIndex<Item>(
  items: readonly Item[],
  fields: readonly FuzzyField<Item>[],
  { threshold = DEFAULT_THRESHOLD }: FuzzyOptions = {},
): FuzzyIndex<Item> {
  const texts = fields.map(({ text }) => items.map((item) => fold(text(item) ?? '')));
  const weights = fields.map(({ weight }) => weight);

  /** 0 when one of the words is in none of the fields. */
  const scoreOf = (index: number, words: readonly Word[], match: Match): number => {
    let score = 0;
    for (const word of words) {
      let wordScore = 0;
      for (let field = 0; field < texts.length; field++) {
        const text = texts[field]?.[index] ?? '';
        const errors = match(word, text);
        if (errors < 0) continue;
        const length = word.text.length;
        // Of two texts with the word, the one that holds little else is the better one.
        wordScore += (weights[field] ?? 0) * (1 - errors / length) * (1 + length / text.length);
      }
      if (wordScore === 0) return 0;
      score += wordScore;
    }
    return score;
  };

  const best = (words: readonly Word[], match: Match, limit: number, known: ReadonlySet<number>) => {
    const found: { index: number; score: number }[] = [];
    for (let index = 0; index < items.length; index++) {
      const score = scoreOf(index, words, match);
      if (score === 0 || known.has(index)) continue;
      const worst = found.length === limit ? (found[limit - 1]?.score ?? 0) : 0;
      if (score <= worst) continue;
      let place = found.length;
      while (place > 0 && (found[place - 1]?.score ?? 0) < score) place--;
      found.splice(place, 0, { index, score });
      if (found.length > limit) found.pop();
    }
    return found.map(({ index }) => index);
  };

  return {
    search(query, limit) {
      const words = fold(query)
        .split(' ')
        .filter((word) => word.trim() !== '')
        .map((word) => prepareWord(word, threshold));
      if (words.length === 0 || limit <= 0) return [];
      const exact = best(words, exactMatch, limit, new Set());
      const isEnough = exact.length === limit || words.every(({ errors }) => errors === 0);
      const near = isEnough ? [] : best(words, nearMatch, limit - exact.length, new Set(exact));
      return [...exact, ...near].flatMap((index) => items[index] ?? []);
    },
  };
}

/** Some systems store "é" as two characters. */
function fold(text: string): string {
  return text.normalize('NFC').toLowerCase();
}

function prepareWord(text: string, threshold: number): Word {
  const errors =
    text.length > MAX_INEXACT_LENGTH ? 0 : Math.min(MAX_ERRORS, Math.floor(text.length * threshold));
  const size = text.length / (errors + 1);
  const pieces = Array.from({ length: errors + 1 }, (_, piece) =>
    text.slice(Math.floor(piece * size), Math.floor((piece + 1) * size)),
  );
  const masks = new Map<number, number>();
  for (let place = 0; place < text.length && errors > 0; place++) {
    const code = text.charCodeAt(place);
    masks.set(code, (masks.get(code) ?? 0) | (1 << place));
  }
  return { text, errors, pieces, masks };
}

const exactMatch: Match = (word, text) => (text.includes(word.text) ? 0 : -1);

/** The bitap algorithm: bit n of a row says that the first n + 1 characters of the word end here, with so many errors. */
const nearMatch: Match = ({ text: word, errors, pieces, masks }, text) => {
  // Errors can't be in all of the pieces, for there is one piece more than errors.
  if (!pieces.some((piece) => text.includes(piece))) return -1;
  const end = 1 << (word.length - 1);
  const rows = Array.from({ length: errors + 1 }, (_, row) => (1 << row) - 1);
  let fewest = errors + 1;
  for (let place = 0; place < text.length && fewest > 0; place++) {
    const mask = masks.get(text.charCodeAt(place)) ?? 0;
    let before = 0;
    let after = 0;
    for (let row = 0; row < fewest; row++) {
      const old = rows[row] ?? 0;
      const matched = ((old << 1) | 1) & mask;
      // One character too many, a wrong one, or one that is missing.
      const withError = row === 0 ? 0 : before | (before << 1) | (after << 1) | 1;
      rows[row] = matched | withError;
      before = old;
      after = rows[row] ?? 0;
      if (after & end) fewest = row;
    }
  }
  return fewest > errors ? -1 : fewest;
};
