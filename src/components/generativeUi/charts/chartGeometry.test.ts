import { expect, test } from 'vitest';
import { type ChartData, cartesianChart, niceMax, pieChart, shortNum } from './chartGeometry';

const size = { width: 330, height: 200 };
const chartOf = (kind: string, lists: number[][], more: Partial<ChartData> = {}) =>
  cartesianChart({ kind, labels: [], series: lists.map((values) => ({ name: '', values })), ...more }, size);
const ticks = (...charts: Parameters<typeof chartOf>) => chartOf(...charts).gridlines.map(({ text }) => text);

test.each([
  [0, 1],
  [87, 100],
  [100, 100],
  [101, 200],
  [0.3, 0.5],
  [12500, 20000],
])('a scale for values up to %d ends at %d', (value, top) => expect(niceMax(value)).toBeCloseTo(top, 9));

test.each([
  [10_000, '10k'],
  [12_500, '12.5k'],
  [1_500_000, '1.5M'],
  [-2e9, '-2B'],
  [9999, '9999'],
  [0.125, '0.13'],
])('%d is written %s', (value, text) => expect(shortNum(value)).toBe(text));

test('the gridlines cover all values and zero', () => {
  expect(ticks('line', [])).toEqual(['0', '0.25', '0.5', '0.75', '1']);
  expect(ticks('line', [[0, 87]])).toEqual(['0', '25', '50', '75', '100']);
  expect(ticks('area', [[-20], [87]])).toEqual(['-20', '10', '40', '70', '100']);
  expect(ticks('bar', [[5], [-2], [3]], { stacked: true })).toEqual(['0', '2.5', '5', '7.5', '10']);
});

test('numbers of any size result in a valid chart', () => {
  for (const kind of ['area', 'bar']) {
    const chart = chartOf(
      kind,
      [
        [1.7e308, -1.7e308],
        [1.7e308, 5e-324],
      ],
      { stacked: kind === 'bar' },
    );
    expect(JSON.stringify(chart)).not.toMatch(/null,|null}|NaN|Infinity/);
  }
});

test('stacked bars omit negative values, and grouped ones draw them below zero', () => {
  const stacked = chartOf('bar', [[5], [-2], [3]], { stacked: true });
  const [five, three] = stacked.bars;
  expect(stacked.bars.map(({ series }) => series)).toEqual([0, 2]);
  expect((three?.y ?? 0) + (three?.height ?? 0)).toBeCloseTo(five?.y ?? 0);

  const { bars, gridlines } = chartOf('bar', [[-4], [4]]);
  expect(bars[0]?.y).toBeCloseTo(bars[1] ? bars[1].y + bars[1].height : 0);
  expect((bars[0]?.y ?? 0) + (bars[0]?.height ?? 0)).toBeCloseTo(gridlines[0]?.y ?? 0);
});

test('labels are thinned and cut to fit, and long lines have no dots', () => {
  const labels = Array.from({ length: 30 }, (_, day) => `${day}`);
  expect(chartOf('line', [], { labels }).labels.map(({ text }) => text)).toEqual([
    '0',
    '6',
    '12',
    '18',
    '24',
  ]);
  expect(chartOf('bar', [], { labels: ['Wednesday', 'Thursda🌧'] }).labels.map(({ text }) => text)).toEqual([
    'Wednesd…',
    'Thursda🌧',
  ]);
  const dots = (count: number) => chartOf('line', [Array(count).fill(1)]).lines[0]?.dots.length;
  expect([dots(24), dots(25)]).toEqual([24, 0]);
});

test('a pie has a slice for each share, and a disc where there is only one', () => {
  const slices = (...values: number[]) => pieChart([{ name: '', values }], size).slices;
  expect(slices(1, 1).map(({ path }) => path)).toEqual([
    'M165 100L165 4A96 96 0 0 1 165 196Z',
    'M165 100L165 196A96 96 0 0 1 165 4Z',
  ]);
  expect(slices(0, 5, -3)).toEqual([{ index: 1, path: null }]);
  expect(slices(0, 0)).toEqual([]);
});
