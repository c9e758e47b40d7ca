/*
 * Feeds growing lists of rows to a projector and checks both its counts and, through the shared
 * counter in `openPageParseStats`, how often it really ran the pipeline. That counter belongs to
 * the module, so it must be reset before each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { OpenPageProjector } from './openPageProjector';
import { openPageParseStats, type PersistedRow } from './persistedRows';

const rows = Array.from(
  { length: 16 },
  (_, index): PersistedRow => ({ id: `r${index}`, createdAt: 100 - index, role: 'user', text: `${index}` }),
);
const newest = (count: number) => rows.slice(0, count);

beforeEach(() => {
  openPageParseStats.projections = 0;
});

test('bubbles are counted again only once the rows have doubled', () => {
  const projector = new OpenPageProjector();
  // The first probe measures 6 rows, so 10 and 11 stay below the bound of 12 and give 0. At 12 it
  // measures again, which moves the bound to 24, and 16 gives 0.
  const counted = [6, 10, 11, 12, 16].map((count) => projector.probe(newest(count), 50, []));
  expect(counted).toEqual([6, 0, 0, 12, 0]);
  expect(openPageParseStats.projections).toBe(2);
});

test('an opening without rows goes on to look at the first ones', () => {
  const projector = new OpenPageProjector();
  expect([0, 0, 1].map((count) => projector.probe(newest(count), 50, []))).toEqual([0, 0, 1]);
});

test('the last projection serves in the end, unless rows have come since', () => {
  const projector = new OpenPageProjector();
  projector.probe(newest(12), 50, []);
  const { normalized, display } = projector.final(newest(12));
  expect(openPageParseStats.projections).toBe(1);
  expect([normalized[0]?.id, display[0]?.realID, display.length]).toEqual(['r11', 'r11', 12]);
  expect(projector.final(newest(13)).display).toHaveLength(13);
});

test('bubbles that are on the screen already are not counted', () => {
  const resident = new OpenPageProjector().final(newest(4)).display;
  expect(new OpenPageProjector().probe(newest(6), 50, resident)).toBe(2);
});
