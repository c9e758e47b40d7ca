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
/** With more errors a long word would match nearly everything, and the search would be slow. */
const MAX_ERRORS = 2;
/** Longest word that may have errors, limited by the bits of an integer. */
const MAX_INEXACT_LENGTH = 31;
const CHARACTERS = 0x10000;

type Text = { text: string; letters: number };

type Word = Text & {
  /** How many errors a match may have. */
  errors: number;
  pieces: readonly string[];
  /** For each character, the places in the word at which it stands, as bits. */
  places: Int32Array;
};

/** How many errors a word has in a text, or -1 when there are too many. */
type Match = (word: Word, text: Text) => number;

export function createFuzzyIndex<Item>(
  items: readonly Item[],
  fields: readonly FuzzyField<Item>[],
  { threshold = DEFAULT_THRESHOLD }: FuzzyOptions = {},
): FuzzyIndex<Item> {
  const texts = fields.map(({ text }) => items.map((item) => readText(text(item) ?? '')));
  const weights = fields.map(({ weight }) => weight);

  /** 0 when one of the words is in none of the fields. */
  const scoreOf = (index: number, words: readonly Word[], match: Match): number => {
    let score = 0;
    for (const word of words) {
      let wordScore = 0;
      for (let field = 0; field < texts.length; field++) {
        const text = texts[field]?.[index];
        const errors = text ? match(word, text) : -1;
        if (!text || errors < 0) continue;
        const length = word.text.length;
        // A text that holds little else than the word scores higher.
        wordScore += (weights[field] ?? 0) * (1 - errors / length) * (1 + length / text.text.length);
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
      const words = readText(query)
        .text.split(' ')
        .filter((word) => word.trim() !== '')
        .map((word) => readWord(word, threshold));
      if (words.length === 0 || limit <= 0) return [];
      const exact = best(words, exactMatch, limit, new Set());
      const isEnough = exact.length === limit || words.every(({ errors }) => errors === 0);
      const near = isEnough ? [] : best(words, nearMatch, limit - exact.length, new Set(exact));
      return [...exact, ...near].flatMap((index) => items[index] ?? []);
    },
  };
}

/** Some systems store "é" as two characters. */
function readText(text: string): Text {
  const folded = text.normalize('NFC').toLowerCase();
  return { text: folded, letters: lettersOf(folded) };
}

/** One bit for each letter that occurs. Some characters share one. Comparing them is much faster than searching the text. */
function lettersOf(text: string): number {
  let letters = 0;
  for (let place = 0; place < text.length; place++) letters |= 1 << text.charCodeAt(place);
  return letters;
}

function readWord(text: string, threshold: number): Word {
  const { length } = text;
  const errors = length > MAX_INEXACT_LENGTH ? 0 : Math.min(MAX_ERRORS, Math.floor(length * threshold));
  const size = length / (errors + 1);
  const pieces = Array.from({ length: errors + 1 }, (_, piece) =>
    text.slice(Math.floor(piece * size), Math.floor((piece + 1) * size)),
  );
  const places = new Int32Array(errors > 0 ? CHARACTERS : 0);
  for (let place = 0; place < length && errors > 0; place++) {
    const code = text.charCodeAt(place);
    places[code] = (places[code] ?? 0) | (1 << place);
  }
  return { text, letters: lettersOf(text), errors, pieces, places };
}

const exactMatch: Match = (word, text) =>
  (word.letters & ~text.letters) === 0 && text.text.includes(word.text) ? 0 : -1;

const nearMatch: Match = (word, text) => {
  if (exactMatch(word, text) === 0) return 0;
  if (word.errors === 0 || countBits(word.letters & ~text.letters) > word.errors) return -1;
  // There is one piece more than errors, so one of them must match exactly.
  return word.pieces.some((piece) => text.text.includes(piece)) ? fewestErrors(word, text.text) : -1;
};

/**
 * The bitap algorithm: after each character of the text, bit n says that the first n + 1 characters of the word end here,
 * in `one` with at most one error and in `two` with at most two.
 */
function fewestErrors({ text: word, errors, places }: Word, text: string): number {
  const end = 1 << (word.length - 1);
  let none = 0;
  let one = 1;
  let two = 3;
  let fewest = -1;
  for (let place = 0; place < text.length; place++) {
    const here = places[text.charCodeAt(place)] ?? 0;
    const nextNone = ((none << 1) | 1) & here;
    // The character is right, too many, a wrong one, or one is missing before it.
    const nextOne = (((one << 1) | 1) & here) | none | (none << 1) | (nextNone << 1) | 1;
    if (nextOne & end) return 1;
    if (errors === 2) {
      two = (((two << 1) | 1) & here) | one | (one << 1) | (nextOne << 1) | 1;
      if (two & end) fewest = 2;
    }
    none = nextNone;
    one = nextOne;
  }
  return fewest;
}

function countBits(bits: number): number {
  let count = 0;
  for (let left = bits; left !== 0; left &= left - 1) count++;
  return count;
}
