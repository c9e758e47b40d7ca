/** What the tables of agent-made interface have in common: columns, cells and their order. */
import { isJsonObject } from '@/utils/json';
import { asText, displayNumber, finiteNumber } from './uiValues';

export type TableColumn = { key: string; label: string; alignRight: boolean };

/** One column at a time; null is the order in which the rows were given. */
export type TableSort = { column: number; descending: boolean } | null;

const COLUMN_MIN_WIDTH = 88;

/** A column is a text, or an object whose key and label stand in for each other. */
export function tableColumns(columns: unknown): TableColumn[] {
  if (!Array.isArray(columns)) return [];
  return columns.map((column) => {
    if (!isJsonObject(column)) return { key: asText(column), label: asText(column), alignRight: false };
    const { key, label, align } = column;
    return { key: asText(key ?? label), label: asText(label ?? key), alignRight: align === 'right' };
  });
}

/** The cells of a row, which is a list in the columns' order or an object by their keys. */
export function tableCells(row: unknown, columns: readonly TableColumn[]): unknown[] {
  if (Array.isArray(row)) return columns.map((_, index) => row[index]);
  const cells = isJsonObject(row) ? row : {};
  return columns.map(({ key }) => (Object.hasOwn(cells, key) ? cells[key] : undefined));
}

/** The columns share the width until they would be too narrow; then the table scrolls. */
export function tableColumnWidth(width: number, columns: number): number {
  return Math.max(COLUMN_MIN_WIDTH, Math.floor(width / Math.max(1, columns)));
}

/** A press on a header sorts by its column, the next one turns the order round, and a third takes it back. */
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

/** Compares two cells as numbers where both are numbers, and otherwise as texts. */
export function compareTableCells(a: unknown, b: unknown): number {
  const [one, other] = [finiteNumber(a), finiteNumber(b)];
  return one !== undefined && other !== undefined ? one - other : asText(a).localeCompare(asText(b));
}

export function formatTableCell(cell: unknown): string {
  return typeof cell === 'number' ? displayNumber(cell) : asText(cell);
}
