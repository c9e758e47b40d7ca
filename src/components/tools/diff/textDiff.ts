/** Two texts compared by lines or by words. Both comparisons stay quick, whatever the texts hold. */
import { diffArrays } from 'diff';

/** Neighbouring lines or words that are only in the new text (`added`), only in the old one (`removed`), or in both. */
export type TextDiffPart = { pieces: readonly string[]; added: boolean; removed: boolean };

/** The time to find the smallest change grows with the square of its size. */
const LINE_EDITS_MAX = 300;
const WORD_EDITS_MAX = 80;

/** Scripts without blanks between their words are compared by characters. */
const WORDS = /[\w\u00c0-\u1fff]+|\s+|\S/gu;

/** The lines come without their line breaks, and one at the end of the text begins no further line. */
export function diffTextLines(oldText: string, newText: string): TextDiffPart[] {
  return diffPieces(linesOf(oldText), linesOf(newText), LINE_EDITS_MAX);
}

/** Compares words, runs of white space and single punctuation marks. */
export function diffWordsWithSpaces(oldLine: string, newLine: string): TextDiffPart[] {
  // Of a long line only the part that changed is cut into words, from one blank to another.
  const common = commonEnds(oldLine, newLine);
  const start = Math.max(oldLine.lastIndexOf(' ', common.start - 1), 0);
  const after = oldLine.indexOf(' ', oldLine.length - common.end);
  const end = after < 0 ? 0 : oldLine.length - after;
  const pieces = (line: string) => [
    line.slice(0, start),
    ...(line.slice(start, line.length - end).match(WORDS) ?? []),
    line.slice(line.length - end),
  ];
  return diffPieces(pieces(oldLine).filter(Boolean), pieces(newLine).filter(Boolean), WORD_EDITS_MAX);
}

/** How many pieces, or characters, both begin and end with. */
export function commonEnds(a: ArrayLike<string>, b: ArrayLike<string>): { start: number; end: number } {
  const shorter = Math.min(a.length, b.length);
  let start = 0;
  while (start < shorter && a[start] === b[start]) start++;
  let end = 0;
  while (end < shorter - start && a[a.length - 1 - end] === b[b.length - 1 - end]) end++;
  return { start, end };
}

function diffPieces(from: readonly string[], to: readonly string[], editsMax: number): TextDiffPart[] {
  const { start, end } = commonEnds(from, to);
  const removed = from.slice(start, from.length - end);
  const added = to.slice(start, to.length - end);
  return [
    { pieces: to.slice(0, start), added: false, removed: false },
    ...(smallestChange(removed, added, editsMax) ?? [
      { pieces: removed, added: false, removed: true },
      { pieces: added, added: true, removed: false },
    ]),
    { pieces: to.slice(to.length - end), added: false, removed: false },
  ].filter(({ pieces }) => pieces.length > 0);
}

/** Undefined when nothing is in common, or when it would take too long to find out what is. */
function smallestChange(from: string[], to: string[], editsMax: number): TextDiffPart[] | undefined {
  const inOld = new Set(from);
  const inNew = new Set(to);
  const onlyOld = from.filter((piece) => !inNew.has(piece)).length;
  if (onlyOld === from.length) return undefined;
  const onlyNew = to.filter((piece) => !inOld.has(piece)).length;
  // What only one side has counts as an edit too, though it costs no time.
  const changes = diffArrays(from, to, { maxEditLength: editsMax + onlyOld + onlyNew });
  return changes?.map(({ value, added, removed }) => ({ pieces: value, added, removed }));
}

function linesOf(text: string): string[] {
  const lines = text.split('\n');
  if (lines.at(-1) === '') lines.pop();
  return lines;
}
