/*
 * Checks that the function returned by captureAccount tells whether account and server are still
 * the captured ones. Each row names an event that happens between the capture and the check.
 */
import { expect, test } from 'vitest';
import { configureMobileCacheScope } from '../cache/cacheScope';
import { clearMobileProjectionCache } from '../cache/displayProjections';
import { captureAccount } from './captureAccount';
import { setServerUrl } from './serverConfig';

const startAs = (userId: string) => configureMobileCacheScope('https://one.example', userId);

test.each<[string, () => unknown, boolean]>([
  ['another start as the same user', () => startAs('ada'), true],
  ['a sign-out', clearMobileProjectionCache, false],
  ['another user and back', () => ['bob', 'ada'].map(startAs), false],
  ['another server', () => setServerUrl('https://two.example'), false],
])('still this account after %s?', (_event, happen, expected) => {
  startAs('ada');
  const isSameAccount = captureAccount();
  // Going to bob and back to ada still gives false, because the counters never go back.
  happen();
  expect(isSameAccount()).toBe(expected);
});
