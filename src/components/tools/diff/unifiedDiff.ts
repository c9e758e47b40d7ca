/** The change from one text to another as numbered lines, in groups with the unchanged lines around them. */
import { findBestMatch } from './lineSimilarity';
import { diffTextLines, diffWordsWithSpaces, type TextDiffPart } from './textDiff';

/** A part of a changed line; without a flag it stands in both lines of the pair. */
export type DiffToken = { value: string; added: boolean; removed: boolean };

/** Numbers count from 1. `tokens` are there when the line was paired with one of the other side. */
export type DiffLine = {
  type: 'add' | 'remove' | 'normal';
  content: string;
  oldLineNumber?: number;
  newLineNumber?: number;
  tokens?: DiffToken[];
};

export type DiffHunk = {
  oldStart: number;
  oldLines: number;
  newStart: number;
  newLines: number;
  lines: DiffLine[];
};

export const DIFF_CONTEXT_LINES = 3;

/**
 * How many characters of added lines are compared with removed ones in one diff. The more a change adds, the fewer
 * removed lines each added one is compared with. A change that adds more characters than this only shows whole lines.
 */
const COMPARED_MAX_CHARS = 100_000;

export function calculateUnifiedDiff(
  oldText: string,
  newText: string,
  contextLines: number = DIFF_CONTEXT_LINES,
): { hunks: DiffHunk[] } {
  return { hunks: createHunks(diffLinesOf(diffTextLines(oldText, newText)), contextLines) };
}

function diffLinesOf(parts: readonly TextDiffPart[]): DiffLine[] {
  const lines: DiffLine[] = [];
  const added = parts.flatMap((part) => (part.added ? part.pieces : []));
  const unpaired = new UnpairedLines(added.join('').length);
  let oldLineNumber = 1;
  let newLineNumber = 1;
  for (const { pieces, added, removed } of parts) {
    if (removed) unpaired.beginChange();
    for (const content of pieces) {
      if (removed) {
        const line: DiffLine = { type: 'remove', content, oldLineNumber: oldLineNumber++ };
        unpaired.add(line);
        lines.push(line);
      } else if (added) {
        const line: DiffLine = { type: 'add', content, newLineNumber: newLineNumber++ };
        const partner = unpaired.take(content);
        if (partner) [partner.tokens, line.tokens] = calculateInlineDiff(partner.content, content);
        lines.push(line);
      } else {
        lines.push({
          type: 'normal',
          content,
          oldLineNumber: oldLineNumber++,
          newLineNumber: newLineNumber++,
        });
      }
    }
  }
  return lines;
}

/** The removed lines for which no added line has been found yet, also those of earlier changes. */
class UnpairedLines {
  private readonly lines: DiffLine[] = [];
  private readonly comparedLines: number;
  /** Where the next partner is likely to be: behind the last one, as lines mostly keep their order. */
  private next = 0;

  constructor(addedChars: number) {
    this.comparedLines = Math.floor(COMPARED_MAX_CHARS / Math.max(addedChars, 1));
  }

  beginChange(): void {
    this.next = this.lines.length;
  }

  add(line: DiffLine): void {
    this.lines.push(line);
  }

  take(content: string): DiffLine | undefined {
    const last = Math.max(this.lines.length - this.comparedLines, 0);
    const from = Math.min(Math.max(this.next - (this.comparedLines >> 1), 0), last);
    const nearby = this.lines.slice(from, from + this.comparedLines).map((line) => line.content);
    const found = findBestMatch(content, nearby);
    if (found < 0) return undefined;
    this.next = from + found;
    return this.lines.splice(this.next, 1)[0];
  }
}

/** The old and the new line, each as its own tokens. */
export function calculateInlineDiff(oldLine: string, newLine: string): [DiffToken[], DiffToken[]] {
  const parts = diffWordsWithSpaces(oldLine, newLine).map(({ pieces, added, removed }) => ({
    value: pieces.join(''),
    added,
    removed,
  }));
  return [parts.filter(({ added }) => !added), parts.filter(({ removed }) => !removed)];
}

export function createHunks(lines: DiffLine[], contextLines: number): DiffHunk[] {
  const changed = lines.flatMap(({ type }, index) => (type === 'normal' ? [] : index));
  if (changed.length === 0) return lines.length > 0 ? [hunkOf(lines)] : [];
  const hunks: DiffHunk[] = [];
  let start = 0;
  for (const [at, index] of changed.entries()) {
    if (at === 0) start = Math.max(0, index - contextLines);
    const end = Math.min(lines.length - 1, index + contextLines);
    const next = changed[at + 1];
    if (next !== undefined && next - end <= 2 * contextLines) continue;
    hunks.push(hunkOf(lines.slice(start, end + 1)));
    if (next !== undefined) start = Math.max(0, next - contextLines);
  }
  return hunks;
}

function hunkOf(lines: DiffLine[]): DiffHunk {
  return {
    oldStart: lines[0]?.oldLineNumber ?? 1,
    oldLines: lines.filter(({ type }) => type !== 'add').length,
    newStart: lines[0]?.newLineNumber ?? 1,
    newLines: lines.filter(({ type }) => type !== 'remove').length,
    lines,
  };
}
