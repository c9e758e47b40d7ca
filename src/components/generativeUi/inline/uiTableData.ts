/** The shared rules for tables in agent-made interface: columns, cells and sorting. */
import { isJsonObject } from '@/utils/json';
import { asText, displayNumber, finiteNumber } from './uiValues';

export type TableColumn = { key: string; label: string; alignRight: boolean };

/** Sorts by one column at a time. Null keeps the original order of the rows. */
export type TableSort = { column: number; descending: boolean } | null;

const COLUMN_MIN_WIDTH = 88;

/** A column is a text, or an object whose key and label can replace each other. */
export function tableColumns(columns: unknown): TableColumn[] {
  if (!Array.isArray(columns)) return [];
  return columns.map((column) => {
    if (!isJsonObject(column)) return { key: asText(column), label: asText(column), alignRight: false };
    const { key, label, align } = column;
    return { key: asText(key ?? label), label: asText(label ?? key), alignRight: align === 'right' };
  });
}

/** The cells of a row, which is a list in the order of the columns, or an object with their keys. */
export function tableCells(row: unknown, columns: readonly TableColumn[]): unknown[] {
  if (Array.isArray(row)) return columns.map((_, index) => row[index]);
  const cells = isJsonObject(row) ? row : {};
  return columns.map(({ key }) => (Object.hasOwn(cells, key) ? cells[key] : undefined));
}

/** The columns share the width until they would be too narrow; then the table scrolls. */
export function tableColumnWidth(width: number, columns: number): number {
  return Math.max(COLUMN_MIN_WIDTH, Math.floor(width / Math.max(1, columns)));
}

/** The first press on a header sorts by its column, the second reverses the order, and the third removes it. */
export function nextTableSort(sort: TableSort, column: number): TableSort {
  if (sort?.column !== column) return { column, descending: false };
  return sort.descending ? null : { column, descending: true };
}

export function sortTableRows<Row extends { cells: readonly unknown[] }>(
  rows: readonly Row[],
  sort: TableSort,
): readonly Row[] {
  if (!sort) return rows;
  const { column, descending } = sort;
  return [...rows].sort((a, b) => {
    const order = compareTableCells(a.cells[column], b.cells[column]);
    return descending ? -order : order;
  });
}

/** Compares two numbers as numbers, and anything else as texts. */
function compareTableCells(a: unknown, b: unknown): number {
  const [one, other] = [finiteNumber(a), finiteNumber(b)];
  return one !== undefined && other !== undefined ? one - other : asText(a).localeCompare(asText(b));
}

export function formatTableCell(cell: unknown): string {
  return typeof cell === 'number' ? displayNumber(cell) : asText(cell);
}
