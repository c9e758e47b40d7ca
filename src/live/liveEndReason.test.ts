import { expect, test } from 'vitest';
import { textForKey } from '@/text';
import { describeLiveEndReason } from './liveEndReason';

test.each([
  [' ', null],
  [null, null],
  ['HTTP 403 from the service', 'providerRejected'],
  ['Invalid API-key', 'providerRejected'],
  ['Unauthorised', 'providerRejected'],
  ['Call 4031 is over', 'providerReason'],
  ['Provider closed the stream', 'providerDisconnected'],
  ['Out of credit', 'providerReason'],
] as const)('%j', (reason, key) => {
  expect(describeLiveEndReason(reason)).toBe(key && textForKey(`i18nLive.${key}`, { reason: reason ?? '' }));
});
