import { expect, test } from 'vitest';
import { metricDelta } from './uiMetricDelta';
import {
  formatTableCell,
  nextTableSort,
  sortTableRows,
  type TableSort,
  tableCells,
  tableColumns,
} from './uiTableData';
import { typedNumber } from './uiValues';

test('cells are found by position or by key, and inherited members are ignored', () => {
  const columns = tableColumns(['a', { key: 'b' }, { label: 'constructor', align: 'right' }]);
  expect(columns.map(({ label }) => label)).toEqual(['a', 'b', 'constructor']);
  expect(tableCells([1, 2], columns)).toEqual([1, 2, undefined]);
  expect(tableCells({ b: 2, a: 1 }, columns)).toEqual([1, 2, undefined]);
});

test('three presses on a header sort up, down and not at all', () => {
  const rows = ['10', 9, null, 'b', 'B', 9].map((cell, place) => ({ cells: [cell, place] }));
  let sort: TableSort = null;
  const press = () => {
    sort = nextTableSort(sort, 0);
    return sortTableRows(rows, sort).map(({ cells }) => cells[1]);
  };
  expect(press().slice(0, 4)).toEqual([2, 1, 5, 0]);
  expect(press().slice(-4)).toEqual([0, 1, 5, 2]);
  expect(press()).toEqual([0, 1, 2, 3, 4, 5]);
});

test.each([
  [1234567, '1,234,567'],
  [1234.5, '1,234.5'],
  [0.125, '0.13'],
  [-0.001, '0'],
  ['1234', '1234'],
  [undefined, ''],
  [{ a: 1 }, '{"a":1}'],
])('the cell %j shows %s', (cell, text) => expect(formatTableCell(cell)).toBe(text));

test.each([
  [-3.5, {}, '▼ 3.5', 'danger'],
  [-3.5, { invert: true }, '▼ 3.5', 'success'],
  [0, { label: 'this week' }, '▲ 0  this week', 'success'],
  ['-2 %', {}, '-2 %', 'danger'],
  ['—', {}, '—', 'success'],
])('a metric that moved by %j with %j says %s', (delta, options, text, tone) => {
  expect(metricDelta(delta, options)).toEqual({ text, tone });
});

test('a metric without a change shows no change', () => {
  expect([undefined, null, ''].map((delta) => metricDelta(delta))).toEqual([null, null, null]);
});

test.each([
  ['', null],
  ['-', null],
  ['1.', 1],
  ['12 kg', 12],
  ['1.2.3', null],
])('someone who has typed %j means %j', (text, number) => expect(typedNumber(text)).toBe(number));
