/** Reads the texts with which the memory tool answers. */

export const NO_MEMORIES = 'No matching memories found.';
export const NO_MEMORY_FILES = 'No memory files found.';

export type Recalled = {
  /** With the tag of its scope, as in "[global] notes/a.md". */
  path: string;
  /** How well the memory matches, from 0 to 1. */
  score: number;
  content: string;
};

const SCORE_OPENING = '(score:';

export function parseRecallResults(text: string): Recalled[] {
  return text.split(/^---\s+/m).flatMap((piece) => {
    const headerEnd = /---\r?\n/.exec(piece);
    if (!headerEnd) return [];
    const header = piece.slice(0, headerEnd.index).trim();
    const scoreAt = header.lastIndexOf(SCORE_OPENING);
    const [, score] = /^\s*([\d.]+)\)$/.exec(header.slice(scoreAt + SCORE_OPENING.length)) ?? [];
    const path = header.slice(0, Math.max(0, scoreAt));
    if (!score || !path.trim() || path === path.trimEnd()) return [];
    return {
      path: path.trimEnd(),
      score: Number.parseFloat(score) || 0,
      content: piece.slice(headerEnd.index + headerEnd[0].length).trim(),
    };
  });
}

/** The scoped paths of the files. */
export function parseMemoryList(text: string): string[] {
  return text.split('\n').flatMap((line) => (line.startsWith('- ') ? line.slice(2).trim() : []));
}

export function cleanMemoryPath(path: string): string {
  return path.replace(/^\[(?:global|private(?::\w+)?)\]\s*/, '');
}

export type MemoryScope = {
  isPrivate: boolean;
  /** The owner of the memory, if the path names one. */
  owner: string | null;
};

export function memoryScope(path: string): MemoryScope {
  const [, tagged = ''] = path.split('[private:', 2);
  const end = tagged.indexOf(']');
  return { isPrivate: path.includes('[private'), owner: end > 0 ? tagged.slice(0, end) : null };
}
