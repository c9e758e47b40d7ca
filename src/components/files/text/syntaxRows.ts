/**
 * Cuts a file's text into the rows of a virtual list. A row holds as many whole lines as fit, since a list of each single
 * line would be slow to set up; a line of any length becomes several rows, since no platform lays out an endless one.
 */
import { type HighlightToken, highlightCode } from '@/components/markdown/highlightCode';

export type SyntaxRow = readonly HighlightToken[];

const ROW_MAX_UNITS = 2000;

/** The texts of the rows, joined, are the whole text. */
export function syntaxRows(text: string, language: string | undefined): SyntaxRow[] {
  const rows: SyntaxRow[] = [];
  const runs = highlightCode(text, language);
  let run = 0;
  /** Where the current run begins in the text. */
  let runStart = 0;
  for (let start = 0; start < text.length; ) {
    const end = rowEnd(text, start);
    const row: HighlightToken[] = [];
    for (let at = start; at < end; ) {
      const token = runs[run];
      if (!token) break;
      const tokenEnd = runStart + token.text.length;
      const pieceEnd = Math.min(end, tokenEnd);
      if (pieceEnd > at) {
        row.push({ text: token.text.slice(at - runStart, pieceEnd - runStart), type: token.type });
      }
      at = pieceEnd;
      if (tokenEnd > end) break;
      run += 1;
      runStart = tokenEnd;
    }
    rows.push(row);
    start = end;
  }
  return rows;
}

function rowEnd(text: string, start: number): number {
  const limit = start + ROW_MAX_UNITS;
  if (limit >= text.length) return text.length;
  // Searching the slice is faster: in the whole text, the search would run back to its beginning when a line is long.
  const lastLineEnd = text.slice(start, limit).lastIndexOf('\n') + 1;
  if (lastLineEnd > 0) return start + lastLineEnd;
  // A surrogate pair can't be drawn if it is split.
  const isWithinPair = /[\ud800-\udbff]/.test(text.charAt(limit - 1));
  return isWithinPair ? limit - 1 : limit;
}
