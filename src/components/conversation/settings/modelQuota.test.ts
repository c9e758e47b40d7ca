import { expect, test } from 'vitest';
import { modelQuotaSource, vendorQuotaStripView } from './modelQuota';

const model = { id: 'oak', isProxy: false, isSubscription: false };
const subscribed = { ...model, id: 'sub-wood:oak' };

test.each([
  ['a team first', { ...subscribed, quotaSummary: ' 40% ' }, { kind: 'summary', text: '40%' }],
  ['a subscription', subscribed, { kind: 'vendor', vendor: 'wood' }],
  ['one without a vendor', { ...model, isSubscription: true, quotaVendor: 'wood' }, { kind: 'none' }],
  ['a key with a quota', { ...model, quotaVendor: 'wood' }, { kind: 'vendor', vendor: 'wood' }],
  ['a silent provider', { ...model, quotaUnsupported: true }, { kind: 'unsupported' }],
  ['a managed model', { ...model, isProxy: true }, { kind: 'balance' }],
  ['a plain key', model, { kind: 'none' }],
])('the remaining quota of a model comes from %s', (_, given, source) => {
  expect(modelQuotaSource(given, true)).toEqual(source);
});

test('without payments, a managed model shows no balance', () => {
  expect(modelQuotaSource({ ...model, isProxy: true }, false)).toEqual({ kind: 'none' });
});

test.each([
  [69.9, 'normal'],
  [70, 'low'],
  [90, 'critical'],
])('%f percent used is %s', (usedPercent, tone) => {
  const quota = { windows: { weekly: { usedPercent } }, buckets: [], stale: true };
  const view = vendorQuotaStripView(quota, 'Not reached', 0);
  expect(view).toMatchObject({ tone, stale: true, valueText: expect.stringContaining('(out of date)') });
});
