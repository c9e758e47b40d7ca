/*
 * Checks when the disk hint is shown, how sizes are rounded, and how much of a machine's report
 * may be unreadable.
 */
import { expect, test } from 'vitest';
import {
  DISMISS_WINDOW_MS,
  type DiskLevel,
  formatGb,
  readDiskPressure,
  shouldShowDiskHint,
} from './diskPressure';

const report = (level: DiskLevel) => ({ level, volumes: [] });

// The window ends exactly at `DISMISS_WINDOW_MS`: one millisecond earlier the same level stays
// hidden, while at the limit even a milder level shows again. A worse level needs no waiting.
test.each<[DiskLevel, DiskLevel | null, number, boolean]>([
  ['ok', null, 0, false],
  ['notice', null, 0, true],
  ['urgent', 'urgent', DISMISS_WINDOW_MS - 1, false],
  ['critical', 'urgent', 0, true],
  ['notice', 'urgent', DISMISS_WINDOW_MS, true],
])('a disk at "%s", dismissed at "%s" %i ms ago: shown %s', (level, dismissedAt, age, isShown) => {
  const dismissal = dismissedAt && { level: dismissedAt, atMs: 1_000 };
  expect(shouldShowDiskHint(report(level), dismissal, 1_000 + age)).toBe(isShown);
});

// 1,150,000,000 bytes are 11.5 tenths of a GB, which round to 12 and give 1.2.
test.each([
  [0, '0.0 GB'],
  [1_050_000_000, '1.1 GB'],
  [1_150_000_000, '1.2 GB'],
  [12_345_678_901, '12.3 GB'],
])('%i bytes are %s', (bytes, text) => {
  expect(formatGb(bytes)).toBe(text);
});

test('of a machine’s report only the level must be readable', () => {
  expect(readDiskPressure({ level: 'critical', worst: { label: 1 }, volumes: null })).toEqual({
    level: 'critical',
    volumes: [],
  });
  expect([readDiskPressure({ level: 'full' }), readDiskPressure(undefined)]).toEqual([null, null]);
});
