/** Draws the sheets of a workbook as tables. Its tabs work without a script. */
import { formatCell } from './cellFormat';
import { escapeHtml, restNotice } from './officePage';

/** Larger sheets would only slow the page down. */
const ROWS_MAX = 2000;
/**
 * The last column shown is GR.
 */
const COLUMNS_MAX = 200;
/**
 * Counts the values put into a sheet and also bounds its merged ranges. With all 200 columns in
 * use, it is reached after 300 rows.
 */
const CELLS_MAX = 60_000;
/** Of further sheets, only the names are shown. */
export const SHEETS_MAX = 50;
/** Longer texts may wrap. */
const LONG_TEXT_CHARS = 48;

/**
 * The tabs stand before the tables in the markup, and `order: 2` moves them to the bottom. The
 * radio buttons are transparent rather than hidden with `display: none`, so that the keyboard can
 * still reach them; the focus ring is drawn on their labels.
 */
export const SHEET_STYLE = `
html, body { height: 100%; background: #fff; color-scheme: light; }
body { display: flex; flex-direction: column; font-size: 13px; line-height: 1.35; }
input { position: absolute; opacity: 0; }
nav { order: 2; display: flex; overflow-x: auto; border-top: 1px solid #d5d5da; background: #f1f1f2; }
label { padding: 10px 16px; white-space: nowrap; cursor: pointer; border-right: 1px solid #d5d5da; }
section { display: none; flex: 1; min-height: 0; overflow: auto; }
table { border-collapse: separate; border-spacing: 0; }
td, th { min-width: 48px; max-width: 320px; padding: 4px 8px; border: solid #e3e3e8; border-width: 0 1px 1px 0;
  vertical-align: bottom; white-space: pre; }
th { position: sticky; background: #f5f5f7; color: #6b6b70; font-weight: 400; text-align: center; }
thead th { top: 0; z-index: 1; }
tbody th { left: 0; min-width: 24px; }
.number { text-align: right; }
.long { min-width: 260px; white-space: pre-wrap; overflow-wrap: break-word; }
`;

export type CellLook = { format: string; css: string };
export type CellValue = string | number | boolean;
/**
 * `grid` is null for a sheet of which only the name is shown.
 */
export type Sheet = { name: string; grid: SheetGrid | null };

/**
 * `html` is already escaped, whereas `css` goes into the style attribute as it is.
 */
type Cell = { html: string; kind: 'number' | 'text' | 'long'; css: string };

/** The cells of one sheet, as far as they are shown. Rows and columns count from 0. */
export class SheetGrid {
  /**
   * Rows may have holes where no value was put; `table` draws those as empty cells.
   */
  #rows: Cell[][] = [];
  #columns = 0;
  #cells = 0;
  #isCut = false;
  /**
   * Places hidden under a merged range, as "row:column". The first cell of a range isn't among
   * them: its place is a key of `#spans` instead.
   */
  #covered = new Set<string>();
  #spans = new Map<string, string>();

  constructor(private readonly since1904: boolean) {}

  /** Returns false once the sheet is full. */
  put(row: number, column: number, value: CellValue, look: CellLook | undefined): boolean {
    if (row >= ROWS_MAX || this.#cells >= CELLS_MAX) {
      this.#isCut = true;
      return false;
    }
    // A column past the limit marks the sheet as cut but still returns true, because later rows
    // may have values that fit.
    if (column >= COLUMNS_MAX) this.#isCut = true;
    else if (row >= 0 && column >= 0) {
      // The index in `#rows` is the row number, so skipped rows must be filled in. They are drawn
      // as empty rows.
      while (this.#rows.length <= row) this.#rows.push([]);
      const cells = this.#rows[row];
      if (cells) cells[column] = this.#draw(value, look);
      this.#columns = Math.max(this.#columns, column + 1);
      this.#cells += 1;
    }
    return true;
  }

  /**
   * All four bounds are inclusive: A2:B3 is (1, 0, 2, 1), which spans 2 by 2 and hides three
   * cells. After clamping, a range of more than CELLS_MAX places is ignored whole, and so is one
   * whose size is not a number.
   */
  merge(top: number, left: number, lastRow: number, lastColumn: number): void {
    const bottom = Math.min(lastRow, ROWS_MAX - 1);
    const right = Math.min(lastColumn, COLUMNS_MAX - 1);
    // Many merged ranges that overlap would take too long.
    if (this.#covered.size > CELLS_MAX || !((bottom - top + 1) * (right - left + 1) <= CELLS_MAX)) return;
    for (let row = top; row <= bottom; row++) {
      for (let column = left; column <= right; column++) this.#covered.add(`${row}:${column}`);
    }
    // The loop has covered the first cell too. Left in, it would be skipped while drawing, and the
    // span would vanish with it.
    this.#covered.delete(`${top}:${left}`);
    this.#spans.set(`${top}:${left}`, ` rowspan="${bottom - top + 1}" colspan="${right - left + 1}"`);
  }

  table(endsAt: (place: string) => string): string {
    const indexes = Array.from({ length: this.#columns }, (_, column) => column);
    const head = indexes.map((column) => `<th>${columnName(column)}</th>`).join('');
    const body = this.#rows.map((row, index) => {
      const drawn = indexes.map((column) => {
        const place = `${index}:${column}`;
        // No cell at all, since an empty one would push the rest of the row to the right of the
        // span.
        if (this.#covered.has(place)) return '';
        const { html = '', kind = 'text', css = '' } = row[column] ?? {};
        const look = `${kind === 'text' ? '' : ` class="${kind}"`}${css ? ` style="${css}"` : ''}`;
        return `<td${this.#spans.get(place) ?? ''}${look}>${html}</td>`;
      });
      return `<tr><th>${index + 1}</th>${drawn.join('')}</tr>`;
    });
    // If all values stand beyond the limits, everything up to them is empty.
    const last = `${columnName((this.#columns || COLUMNS_MAX) - 1)}${this.#rows.length || ROWS_MAX}`;
    const rest = this.#isCut ? restNotice(endsAt(last)) : '';
    return `<table><thead><tr><th></th>${head}</tr></thead><tbody>${body.join('')}</tbody></table>${rest}`;
  }

  /**
   * Without a look, the format is General. Dates count as numbers here, so they are aligned to the
   * right. A text of 48 characters is still short, one of 49 may wrap; the length is taken before
   * escaping.
   */
  #draw(value: CellValue, { format = 'General', css = '' }: Partial<CellLook> = {}): Cell {
    if (typeof value === 'number') {
      return { html: escapeHtml(formatCell(value, format, this.since1904)), kind: 'number', css };
    }
    const text = typeof value === 'string' ? value : value ? 'TRUE' : 'FALSE';
    return { html: escapeHtml(text), kind: text.length > LONG_TEXT_CHARS ? 'long' : 'text', css };
  }
}

export function sheetsBody(sheets: readonly Sheet[], endsAt: (place: string) => string): string {
  if (sheets.length === 0) throw new Error('The workbook has no sheets');
  // A sheet without a grid shows a notice that names the last sheet that has one.
  const lastShown = sheets.findLast(({ grid }) => grid)?.name ?? '';
  const drawn = sheets.map(({ name, grid }, index) => ({
    input: `<input type="radio" name="sheet" id="s${index}"${index === 0 ? ' checked' : ''}>`,
    label: `<label for="s${index}">${escapeHtml(name)}</label>`,
    table: `<section id="t${index}">${grid?.table(endsAt) ?? restNotice(endsAt(lastShown))}</section>`,
    rule: `#s${index}:checked ~ #t${index} { display: block; }
#s${index}:checked ~ nav [for=s${index}] { background: #fff; font-weight: 600; }
#s${index}:focus-visible ~ nav [for=s${index}] { outline: 2px solid #0b63ce; outline-offset: -2px; }`,
  }));
  // Gathers one part of all sheets. The inputs must come first in the page, because `~` in the
  // rules reaches only later siblings.
  const all = (part: keyof (typeof drawn)[number]) => drawn.map((sheet) => sheet[part]).join('');
  // A single sheet needs no tab, but keeps its checked input, without which its section would stay
  // hidden.
  const tabs = drawn.length > 1 ? `<nav>${all('label')}</nav>` : '';
  return `<style>${all('rule')}</style>${all('input')}${tabs}${all('table')}`;
}

/**
 * Counts from 0: 25 is Z and 26 is AA. There is no letter for zero, hence `before - 1`: 199 gives
 * 7 and 17, which is G followed by R.
 */
function columnName(column: number): string {
  const before = Math.floor(column / 26);
  return (before > 0 ? columnName(before - 1) : '') + String.fromCharCode(65 + (column % 26));
}
