/*
 * Checks the parts of the developer menu that work without rendering: its list of demos, the texts
 * for the socket, the maintenance actions and the request log. Each test runs on fake timers that
 * start at a fixed moment, so ages and durations are exact. Spies stand in for dialogs and
 * `fetch`, and the debug log is shared by the module, so both are reset after each test.
 */
import { readdirSync } from 'node:fs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  getLastViewedVersion,
  getLatestVersion,
  setLastViewedVersion,
} from '@/components/updates/changelog/changelog';
import { Modal } from '@/modal/modalManager';
import { notifyTransportRpcObservation } from '@/sync/socket/clientFlightRecorder';
import { log } from '@/utils/debugLog';
import { logRequests } from './logRequests';
import { resetChangelog, testCrash } from './maintenanceActions';
import { devMenuEntries } from './menuEntries';
import { formatTimeAgo, socketStatusSubtitle } from './socketStatusText';

/**
 * Months count from 0, so this is May 20 at noon, local time. Noon keeps the date seven days
 * earlier at May 13 in any time zone.
 */
const NOW = new Date(2030, 4, 20, 12).getTime();
const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  log.clear();
});

test('each demo of the menu has a screen', () => {
  const screens = readdirSync('src/app/(app)/dev').map((file) => `/dev/${file.replace('.tsx', '')}`);
  expect(screens).toEqual(expect.arrayContaining(devMenuEntries.map(({ path }) => path)));
});

// The rows sit on both sides of each limit. Units are rounded down, so 7 days less an hour is 167
// hours and reads "6d ago". A timestamp in the future gives negative seconds, which also count as
// "Just now".
test.each([
  [9_999, 'Just now'],
  [-DAY, 'Just now'],
  [10_000, '10s ago'],
  [MINUTE - 1, '59s ago'],
  [MINUTE, '1m ago'],
  [HOUR - 1000, '59m ago'],
  [HOUR, '1h ago'],
  [DAY - 1000, '23h ago'],
  [DAY, '1d ago'],
  [7 * DAY - HOUR, '6d ago'],
  [7 * DAY, 'May 13'],
])('%i ms ago reads "%s"', (age, text) => {
  expect(formatTimeAgo(NOW - age)).toBe(text);
});

test.each([
  ['connected', NOW, null, 'Connected Just now'],
  ['connected', null, NOW, 'No connection info'],
  ['error', NOW, NOW - HOUR, 'Last connected 1h ago'],
  ['disconnected', NOW, null, 'No connection info'],
  ['connecting', NOW, NOW, 'Connecting to server...'],
] as const)('a socket that is %s, up %s and down %s', (status, lastConnectedAt, lastDisconnectedAt, text) => {
  expect(socketStatusSubtitle({ status, lastConnectedAt, lastDisconnectedAt })).toBe(text);
});

test('the crash is an uncaught error, after a confirmation', async () => {
  const confirm = vi.spyOn(Modal, 'confirm').mockResolvedValue(false);
  await testCrash();
  // With the confirmation refused no timer may exist. Otherwise its error would be thrown here and
  // fail the test.
  vi.runAllTimers();

  confirm.mockResolvedValue(true);
  await testCrash();
  expect(() => vi.runAllTimers()).toThrow('Test crash triggered from dev menu');
});

test('the release notes count as new again', () => {
  vi.spyOn(Modal, 'alert').mockReturnValue();
  setLastViewedVersion(getLatestVersion());
  resetChangelog();
  expect(getLastViewedVersion()).toBe(Math.max(0, getLatestVersion() - 1));
});

test('requests are logged without their query until logging stops', async () => {
  const answer = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(null, { status: 204 }));
  // This is the spy, not the real `fetch`, because logging wraps whatever is installed when it
  // starts.
  const original = globalThis.fetch;
  const call = {
    actionId: 'a',
    transport: 'local-ipc',
    kind: 'machineRPC',
    scopeId: 'm',
    method: 'list-files',
    durationMs: 3,
    reqBytes: 10,
    respBytes: 20,
    ok: true,
    rawParams: { token: 'hidden' },
  } as const;

  const stop = logRequests();
  await fetch('https://norvo.example/v1/files?token=hidden', { method: 'POST' });
  answer.mockRejectedValue(new Error('offline'));
  await expect(fetch(new URL('https://norvo.example/v1/feed'))).rejects.toThrow('offline');
  notifyTransportRpcObservation(call);
  stop();
  expect(globalThis.fetch).toBe(original);
  // Sent after the stop, so the expected log below has this call only once.
  notifyTransportRpcObservation(call);

  // Cuts off whatever the log puts before the message. The emoji takes two UTF-16 units and the
  // space one, hence 3.
  expect(log.getLogs().map((line) => line.slice(line.indexOf('🌐') + 3))).toEqual([
    'POST https://norvo.example/v1/files → 204 (0 ms)',
    'GET https://norvo.example/v1/feed → offline (0 ms)',
    'list-files → ok (3 ms, 10 B, 20 B)',
  ]);
});
