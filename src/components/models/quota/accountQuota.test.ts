import { expect, test } from 'vitest';
import { QUOTA_ORANGE, QUOTA_RED } from '@/sync/models/quotaTexts';
import { vendorDetailsTitle, vendorQuotaTrigger } from './accountQuota';

const weekly = (usedPercent: number) => ({ windows: { weekly: { usedPercent } } });

test.each<[vendor: string, quota: object | null, text: string, color: string | undefined]>([
  ['claude', null, '• Claude: …', undefined],
  ['wood', {}, '• wood: no data', undefined],
  ['kimi', { error: 'No access' }, '• Kimi: unavailable', QUOTA_ORANGE],
  ['codex', weekly(95), '• Codex: 5% left', QUOTA_RED],
  ['codex', { ...weekly(95), stale: true }, '• Codex: 5% left (out of date)', QUOTA_ORANGE],
])('the status of %s with %j', (vendor, quota, text, color) => {
  const status = vendorQuotaTrigger(vendor, quota && { buckets: [], ...quota }, null);
  expect([status.text, status.color]).toEqual([text, color]);
});

test('only some vendors have details to show', () => {
  expect(['codex', 'kimi', 'constructor'].map(vendorDetailsTitle)).toEqual([
    'Codex subscription',
    null,
    null,
  ]);
});
