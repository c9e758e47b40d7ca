import { expect, test } from 'vitest';
import {
  QUOTA_GREY,
  QUOTA_ORANGE,
  QUOTA_RED,
  quotaResetsIn,
  quotaStaleHint,
  vendorQuotaSummary,
} from './quotaTexts';

const NOW = new Date(2026, 6, 26, 8).getTime();
const secondsAt = (day: number, hour: number, minute: number) =>
  new Date(2026, 6, day, hour, minute).getTime() / 1000;

test.each([
  [-1, null],
  [0, null],
  [20, 'resets in 1 min'],
  [89 * 60, 'resets in 1 h'],
  [90 * 60, 'resets in 2 h'],
  [47 * 3600, 'resets in 47 h'],
  [47.5 * 3600, 'resets in 2 d'],
])('a reset in %f seconds', (seconds, text) => {
  expect(quotaResetsIn(1000 + seconds, 1_000_000)).toBe(text);
});

test.each([
  [null, '…', 'neutral'],
  [{ error: 'No access' }, 'Unavailable', QUOTA_ORANGE],
  [{}, 'No data', 'neutral'],
  [{ windows: { weekly: { usedPercent: 69.9 } } }, '30% left', QUOTA_GREY],
  [{ windows: { weekly: { usedPercent: 70 } } }, '30% left', QUOTA_ORANGE],
  [{ windows: { weekly: { usedPercent: 90 } } }, '10% left', QUOTA_RED],
  [{ windows: { weekly: { usedPercent: 90 } }, stale: true }, '10% left (out of date)', QUOTA_ORANGE],
  [{ buckets: [{ modelId: 'a', usedPercent: 5, remainingAmount: '3 calls' }] }, '3 calls left', QUOTA_GREY],
])('%j in one line', (quota, text, color) => {
  const summary = vendorQuotaSummary(quota && { buckets: [], ...quota }, 'neutral');
  expect(summary).toMatchObject({ text, color });
});

test.each([
  [{}, 'Refreshing'],
  [{ updatedAt: secondsAt(26, 7, 5) }, 'Refreshing, updated 07:05'],
  [
    { updatedAt: secondsAt(25, 9, 5), consecutiveFailures: 3 },
    'May be out of date (3 failures in a row, updated Jul 25, 09:05)',
  ],
])('why %j is stale', (quota, hint) => {
  expect(quotaStaleHint(quota, NOW)).toBe(hint);
});
