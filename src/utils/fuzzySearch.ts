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

type Piece = { text: string; letters: number };

type Word = Piece & {
  /** How many errors a match may have. */
  errors: number;
  /** How many errors every match has, as far as that is known. */
  fewestErrors: number;
  pieces: readonly Piece[];
  /** For each character, the places in the word at which it stands, as bits. */
  places: Int32Array;
};

/** The numbers lie apart from the texts: most texts are ruled out by them, and reading all texts takes much longer. */
type Column = { weight: number; texts: readonly string[]; lengths: Int32Array; letters: Int32Array };

export function createFuzzyIndex<Item>(
  items: readonly Item[],
  fields: readonly FuzzyField<Item>[],
  { threshold = DEFAULT_THRESHOLD }: FuzzyOptions = {},
): FuzzyIndex<Item> {
  const columns = fields.map(({ weight, text }) =>
    columnOf(
      weight,
      items.map((item) => folded(text(item) ?? '')),
    ),
  );

  /** 0 when one of the words is in none of the fields, or when the score can't be above `worst`. */
  const scoreOf = (index: number, words: readonly Word[], worst: number): number => {
    let possible = 0;
    for (const word of words) {
      let most = 0;
      for (const column of columns) most += mostFor(word, column, index);
      if (most === 0) return 0;
      possible += most;
    }
    let score = 0;
    for (const word of words) {
      let wordScore = 0;
      for (const column of columns) {
        if (possible <= worst) return 0;
        const most = mostFor(word, column, index);
        const errors = most > 0 ? errorsIn(column.texts[index] ?? '', column.letters[index] ?? 0, word) : -1;
        const own = errors < 0 ? 0 : scoreWith(errors, word, column, index);
        wordScore += own;
        possible -= most - own;
      }
      if (wordScore === 0) return 0;
      score += wordScore;
    }
    return score;
  };

  const best = (words: readonly Word[], limit: number, known: ReadonlySet<number>) => {
    const found: { index: number; score: number }[] = [];
    for (let index = 0; index < items.length; index++) {
      const worst = found.length === limit ? (found[limit - 1]?.score ?? 0) : 0;
      const score = known.has(index) ? 0 : scoreOf(index, words, worst);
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
      const words = folded(query)
        .split(' ')
        .filter((word) => word.trim() !== '');
      if (words.length === 0 || limit <= 0) return [];
      const exact = best(
        words.map((word) => readWord(word, 0, 0)),
        limit,
        new Set(),
      );
      // All that hold a single word without errors have been found by now.
      const fewestErrors = words.length === 1 ? 1 : 0;
      const inexact = words.map((word) => readWord(word, threshold, fewestErrors));
      const isEnough = exact.length === limit || inexact.every(({ errors }) => errors === 0);
      const near = isEnough ? [] : best(inexact, limit - exact.length, new Set(exact));
      return [...exact, ...near].flatMap((index) => items[index] ?? []);
    },
  };
}

/** Some systems store "é" as two characters. */
function folded(text: string): string {
  return text.normalize('NFC').toLowerCase();
}

/** One bit for each letter that occurs. Some characters share one. Comparing them is much faster than searching the text. */
function lettersOf(text: string): number {
  let letters = 0;
  for (let place = 0; place < text.length; place++) {
    const code = text.charCodeAt(place);
    // Digits and punctuation are in most names, and would hide that a letter is missing.
    letters |= 1 << (code < 64 ? 27 + (code % 5) : code);
  }
  return letters;
}

function columnOf(weight: number, texts: readonly string[]): Column {
  const lengths = new Int32Array(texts.length);
  const letters = new Int32Array(texts.length);
  for (let index = 0; index < texts.length; index++) {
    const text = texts[index] ?? '';
    lengths[index] = text.length;
    letters[index] = lettersOf(text);
  }
  return { weight, texts, lengths, letters };
}

function readWord(text: string, threshold: number, fewestErrors: number): Word {
  const { length } = text;
  const allowed = Math.min(MAX_ERRORS, Math.floor(length * threshold), length - 1);
  const errors = length > MAX_INEXACT_LENGTH ? 0 : allowed;
  const size = length / (errors + 1);
  const pieces = Array.from({ length: errors + 1 }, (_, index) => {
    const piece = text.slice(Math.floor(index * size), Math.floor((index + 1) * size));
    return { text: piece, letters: lettersOf(piece) };
  });
  const places = new Int32Array(errors > 0 ? CHARACTERS : 0);
  for (let place = 0; place < length && errors > 0; place++) {
    const code = text.charCodeAt(place);
    places[code] = (places[code] ?? 0) | (1 << place);
  }
  return { text, letters: lettersOf(text), errors, fewestErrors, pieces, places };
}

/** What the word adds to the score. A text that holds little else scores higher. */
function scoreWith(errors: number, word: Word, { weight, lengths }: Column, index: number): number {
  const { length } = word.text;
  return weight * (1 - errors / length) * (1 + length / (lengths[index] ?? 1));
}

/** The most that the word can add to the score, judged without reading the text. */
function mostFor(word: Word, column: Column, index: number): number {
  const isPossible = canHold(column.letters[index] ?? 0, word);
  return isPossible ? scoreWith(word.fewestErrors, word, column, index) : 0;
}

/** Whether a text with these letters can have the word in it. */
function canHold(letters: number, word: Word): boolean {
  if (countBits(word.letters & ~letters) > word.errors) return false;
  // There is one piece more than errors, so one of them must match exactly.
  for (const piece of word.pieces) if ((piece.letters & ~letters) === 0) return true;
  return false;
}

/** How many errors the word has in the text, or -1 when there are too many. */
function errorsIn(text: string, letters: number, word: Word): number {
  if (word.errors === 0) return text.includes(word.text) ? 0 : -1;
  // There is one piece more than errors, so one of them must match exactly, and the word lies around it.
  let from = text.length;
  let to = 0;
  let before = 0;
  for (const piece of word.pieces) {
    let at = (piece.letters & ~letters) === 0 ? text.indexOf(piece.text) : -1;
    if (at >= 0) from = Math.min(from, at - before - word.errors);
    while (at >= 0) {
      to = Math.max(to, at - before + word.text.length + word.errors);
      at = text.indexOf(piece.text, at + 1);
    }
    before += piece.text.length;
  }
  return from < to ? errorsWithin(word, text, Math.max(0, from), Math.min(to, text.length)) : -1;
}

/**
 * The bitap algorithm: after each character of the text, bit n says that the first n + 1 characters of the word end here,
 * in `one` with at most one error and in `two` with at most two.
 */
function errorsWithin({ text: word, errors, places }: Word, text: string, from: number, to: number): number {
  const end = 1 << (word.length - 1);
  let none = 0;
  let one = 1;
  let two = 3;
  let fewest = -1;
  for (let place = from; place < to; place++) {
    const here = places[text.charCodeAt(place)] ?? 0;
    const nextNone = ((none << 1) | 1) & here;
    if (nextNone & end) return 0;
    // The character is right, too many, a wrong one, or one is missing before it.
    const nextOne = (((one << 1) | 1) & here) | none | (none << 1) | (nextNone << 1) | 1;
    if (nextOne & end) fewest = 1;
    if (errors === 2) {
      two = (((two << 1) | 1) & here) | one | (one << 1) | (nextOne << 1) | 1;
      if (two & end && fewest < 0) fewest = 2;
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
