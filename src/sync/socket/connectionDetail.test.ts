/*
 * Checks the failure kinds, the reuse of an unchanged record and the moment at which the banner
 * appears. The functions get the current time and the record as arguments, so no clock or socket
 * is needed.
 */
import { expect, test } from 'vitest';
import {
  changeConnectionDetail,
  classifySocketFailure,
  INITIAL_SOCKET_CONNECTION_DETAIL,
  shouldShowConnectionBanner,
} from './connectionDetail';

// "ping timeout" also matches the network pattern through "timeout", so its row fails if the order
// of the patterns changes.
test.each([
  [' ', null],
  ['Invalid authentication token', 'auth'],
  ['ping timeout', 'heartbeat'],
  ['disconnected during probe', 'heartbeat'],
  ['io server disconnect', 'server'],
  ['xhr poll error', 'network'],
  ['transport close', 'network'],
  ['connect ECONNREFUSED 127.0.0.1', 'network'],
  ['transport upgrade', 'unknown'],
])('the failure "%s" is of the kind %s', (text, kind) => {
  expect(classifySocketFailure(text)).toBe(kind);
});

test('changes that change nothing give the same record', () => {
  const down = changeConnectionDetail(INITIAL_SOCKET_CONNECTION_DETAIL, { downSince: 5 });
  expect(down).toEqual({ ...INITIAL_SOCKET_CONNECTION_DETAIL, downSince: 5 });
  // `toBe` compares identity: equal contents in a new object would not pass.
  expect(changeConnectionDetail(down, { downSince: 5, attempt: 0 })).toBe(down);
});

// With the loss at 1,000 and a grace of 2,500 ms, 3,499 is one short and 3,500 shows the banner.
// The last row has no `downSince`, because an ended sign-in is decided before any time is looked
// at.
test.each([
  ['short gap', { enabled: true, status: 'connecting', downSince: 1_000 }, 3_499, false],
  ['long gap', { enabled: true, status: 'connecting', downSince: 1_000 }, 3_500, true],
  ['unwanted connection', { enabled: false, status: 'disconnected', downSince: 1_000 }, 9_000, false],
  ['ended sign-in', { enabled: true, status: 'disconnected', authExpired: true }, 0, true],
] as const)('the banner and a %s', (_case, changes, now, shown) => {
  expect(shouldShowConnectionBanner({ ...INITIAL_SOCKET_CONNECTION_DETAIL, ...changes }, now)).toBe(shown);
});
