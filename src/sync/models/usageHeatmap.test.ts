/*
 * Checks the calendar grid, the streak and the shades against fixed dates passed in as today, so
 * that no result depends on when the tests run. The dates are built from local parts, directly or
 * by `parseDay`, because the grid and the streak go by local calendar days.
 */
import { expect, test } from 'vitest';
import { buildHeatmap, computeStreaks, dayDiff, heatOpacity, parseDay } from './usageHeatmap';

const day = (date: string, totalTokens = 1) => ({ date, totalTokens });

test('the grid is 53 whole weeks around today, with every other month and the current one', () => {
  const days = [day('2024-05-15', 7), day('2024-05-15', 4), day('2023-05-13', 100)];
  // May 15 is a Wednesday: three more days complete its week, and the first of the 371 cells lies
  // 367 days back.
  const { weeks, max, monthLabels } = buildHeatmap(days, 'en', new Date(2024, 4, 15, 23, 59));
  const cells = weeks.flat();
  expect([weeks.length, cells.length, new Set(cells.map(({ key }) => key)).size]).toEqual([53, 371, 371]);
  expect([cells[0]?.key, cells.at(-1)?.key]).toEqual(['2023-05-14', '2024-05-18']);
  // The later row of a day counts, and none from outside the grid.
  expect(max).toBe(4);
  expect(cells.find(({ value }) => value > 0)?.key).toBe('2024-05-15');
  // Twelve months get a mark, June to May, and those at even places stay. May has place 11 and
  // stays only as the current month.
  expect(monthLabels.map(({ weekIndex, label }) => `${weekIndex} ${label}`)).toEqual([
    '2 Jun',
    '11 Aug',
    '20 Oct',
    '28 Dec',
    '37 Feb',
    '46 Apr',
    '50 May',
  ]);
  expect(monthLabels.filter(({ isLast }) => isLast)).toMatchObject([{ label: 'May' }]);
});

test.each([
  ['a Saturday', '2024-05-18', '2023-05-14', '2024-05-18'],
  ['a Sunday', '2024-05-19', '2023-05-21', '2024-05-25'],
])('on %s the grid ends with its week', (_case, today, first, last) => {
  const { weeks, max } = buildHeatmap([], 'en', parseDay(today));
  expect([weeks[0]?.[0]?.key, weeks.at(-1)?.at(-1)?.key, max]).toEqual([first, last, 1]);
});

test.each([
  [['2024-03-01', '2024-03-02', '2024-03-04', '2024-03-05'], '2024-03-06', 2],
  [['2024-03-05', '2024-03-04', '2024-03-04', '2024-03-02'], '2024-03-05', 2],
  [['2024-03-04', '2024-03-05'], '2024-03-07', 0],
  [['2024-02-29', '2024-03-01'], '2024-03-01', 2],
  [['2024-03-07'], '2024-03-06', 1],
  [[], '2024-03-06', 0],
])('with work on %j, the streak on %s is %d days', (dates, today, current) => {
  // The empty March 3 must not bridge the gap in the first case, or its streak would be 5.
  const days = [...dates.map((date) => day(date)), day('2024-03-03', 0)];
  expect(computeStreaks(days, parseDay(today))).toEqual({ current });
});

test('days are counted by the calendar, and shades never fade out', () => {
  expect(dayDiff(new Date(2024, 2, 31, 0, 1), new Date(2024, 2, 30, 23, 59))).toBe(1);
  expect(heatOpacity(500, 500)).toBe(1);
  // The logarithms give about 0.03 of the range above the faintest shade, so roughly 0.25.
  expect(heatOpacity(1, 1e9)).toBeGreaterThan(0.22);
  expect(heatOpacity(0, 500)).toBe(1);
});
