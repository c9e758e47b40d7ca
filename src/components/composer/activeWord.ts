/** Finds the word under the cursor for which there may be suggestions, and replaces it with the chosen one. */
import type { TextSelection } from '@/platform/textField';

export type { TextSelection };

export type ActiveWord = {
  /** The whole word, which may continue after the cursor. */
  word: string;
  /** The part of the word before the cursor. */
  activeWord: string;
  /** The index of the word's first character in the text. */
  offset: number;
  length: number;
  activeLength: number;
  endOffset: number;
};

const DEFAULT_PREFIXES: readonly string[] = ['@', ':', '/'];
/** Other white space counts as part of a word. */
const BLANK = ' ';
const WORD_STOPS = new Set('\n,()[]{}<>;!?.');

/** A word must start with one of the prefixes, each of which is a single character. */
export function findActiveWord(
  text: string,
  { start: cursor, end }: TextSelection,
  prefixes = DEFAULT_PREFIXES,
): ActiveWord | undefined {
  if (cursor !== end || cursor === 0) return undefined;
  const offset = findWordStart(text, cursor, prefixes);
  const activeWord = text.slice(offset, cursor);
  if (activeWord.endsWith(BLANK) || !prefixes.includes(activeWord.charAt(0))) return undefined;
  const endOffset = findWordEnd(text, cursor, activeWord.startsWith('@'));
  return {
    word: text.slice(offset, endOffset),
    activeWord,
    offset,
    length: endOffset - offset,
    activeLength: activeWord.length,
    endOffset,
  };
}

export function findActiveWordString(
  text: string,
  selection: TextSelection,
  prefixes = DEFAULT_PREFIXES,
): string | undefined {
  return findActiveWord(text, selection, prefixes)?.activeWord;
}

/** The word without its prefix. */
export function getActiveWordQuery(word: string | undefined): string {
  return word?.slice(1) ?? '';
}

/** Replaces the active word, including the part after the cursor. Without one, inserts at the selection. */
export function applySuggestion(
  text: string,
  selection: TextSelection,
  replacement: string,
  prefixes = DEFAULT_PREFIXES,
  addSpace = true,
): { text: string; cursorPosition: number } {
  const word = findActiveWord(text, selection, prefixes);
  const start = word?.offset ?? selection.start;
  const rest = text.slice(word?.endOffset ?? selection.end);
  const isApart = word !== undefined && rest.startsWith(BLANK);
  const inserted = addSpace && !isApart ? replacement + BLANK : replacement;
  return { text: text.slice(0, start) + inserted + rest, cursorPosition: start + inserted.length };
}

/** A word may contain one space: "@main win" is one word, "@a b c" is not. */
function findWordStart(text: string, cursor: number, prefixes: readonly string[]): number {
  let behindBlank: number | undefined;
  for (let index = cursor - 1; index >= 0; index--) {
    const character = text.charAt(index);
    if (character === BLANK) {
      if (behindBlank !== undefined) return behindBlank;
      behindBlank = index + 1;
    } else if (prefixes.includes(character) && isWordBoundary(text, index)) {
      return index;
    } else if (WORD_STOPS.has(character)) {
      return index + 1;
    }
  }
  return behindBlank ?? 0;
}

function isWordBoundary(text: string, index: number): boolean {
  return index === 0 || text[index - 1] === BLANK || text[index - 1] === '\n';
}

function findWordEnd(text: string, cursor: number, isMention: boolean): number {
  let end = cursor;
  while (end < text.length) {
    const character = text.charAt(end);
    // File names contain dots.
    const isStop = WORD_STOPS.has(character) && !(isMention && character === '.');
    if (character === BLANK || isStop) break;
    end += 1;
  }
  return end;
}
