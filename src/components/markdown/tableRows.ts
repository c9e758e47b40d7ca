/** The rows of a pipe table. */

const CELL_END = /(?<!\\)\|/;
const DELIMITER_LINE = /^[\s|:-]+$/;
const DELIMITER_CELL = /^:?-+:?$/;

/** Whether a table begins here: a header row above a delimiter row. */
export function startsTable(header: string, below: string | undefined): boolean {
  if (!below?.includes('|') || !header.includes('|') || !DELIMITER_LINE.test(below)) return false;
  return tableCells(below).every((cell) => DELIMITER_CELL.test(cell));
}

/** A row with more cells than `columns` probably has a pipe within code, which should have been escaped. */
export function tableCells(line: string, columns = Number.POSITIVE_INFINITY): string[] {
  const row = line.trim().replace(/^\|/, '');
  const pieces = row.split(CELL_END);
  if (pieces.length > 1 && !pieces.at(-1)?.trim()) pieces.pop();
  const cells = pieces.length > columns ? joinCode(pieces) : pieces;
  return cells.map((cell) => cell.trim().replaceAll('\\|', '|'));
}

function joinCode(pieces: readonly string[]): string[] {
  const cells: string[][] = [];
  let insideCode = false;
  for (const piece of pieces) {
    if (insideCode) cells.at(-1)?.push(piece);
    else cells.push([piece]);
    if (piece.split('`').length % 2 === 0) insideCode = !insideCode;
  }
  return cells.map((cell) => cell.join('|'));
}
