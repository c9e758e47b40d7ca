/*
 * Checks which single figure is picked from a quota's windows or buckets, and that damaged or
 * missing entries don't spoil the rest. Windows go first; the model in use matters only where no
 * window can be read.
 */
import { expect, test } from 'vitest';
import { primaryQuotaReading, type VendorQuota, vendorQuotaOf } from './vendorQuota';

const used = (usedPercent: number, windowDurationMins?: number) => ({ usedPercent, windowDurationMins });
const bucket = (modelId: string, usedPercent: number) => ({ modelId, usedPercent });

// Rounding and limits are covered too: 33.5 used leaves 66.5, shown as 67, and 120 used leaves 0
// instead of -20.
test.each<[what: string, quota: Partial<VendorQuota>, modelId: string | null, key: string, left: number]>([
  ['the week', { windows: { fiveHour: used(20), weekly: used(95), monthly: used(1) } }, null, 'weekly', 5],
  ['the longest window', { windows: { fiveHour: used(20), monthly: used(33.5) } }, null, 'monthly', 67],
  ['the length told', { windows: { monthly: used(1), fiveHour: used(2, 50_000) } }, null, 'fiveHour', 98],
  [
    'of equal ones the first',
    { windows: { weeklySonnet: used(1), weeklyOpus: used(2) } },
    null,
    'weeklyOpus',
    98,
  ],
  ['what is there', { windows: { overage: used(120) } }, null, 'overage', 0],
  ['the model in use', { buckets: [bucket('Oak', 10), bucket('elm', 60)] }, 'sub-wood:oak', 'Oak', 90],
  ['the scarcest model', { buckets: [bucket('oak', 10), bucket('elm', 60)] }, null, 'elm', 40],
])('one figure stands for a quota: %s', (_, quota, modelId, key, remainingPercent) => {
  // The empty list comes before the spread, so that a case with buckets replaces it.
  expect(primaryQuotaReading({ buckets: [], ...quota }, modelId)).toMatchObject({ key, remainingPercent });
});

test('a window that cannot be read costs itself alone', () => {
  const windows = { weekly: { usedPercent: 'many' }, monthly: { usedPercent: 40 } };
  const quota = vendorQuotaOf({ vendorQuota: { wood: { windows } } }, 'wood');
  expect(primaryQuotaReading(quota)?.key).toBe('monthly');
  // A plain lookup would find the `constructor` that every ordinary object inherits.
  expect(vendorQuotaOf({ vendorQuota: {} }, 'constructor')).toBeNull();
});
