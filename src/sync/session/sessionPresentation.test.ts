/*
 * Checks the texts under which a session appears, by giving metadata to each function and
 * comparing the result with the English wording. Most cases walk down a chain of fallbacks, where
 * a blank value counts as missing and the next source is tried. Times are measured against a fixed
 * moment passed in as `now`, so the results don't depend on the real clock.
 */
import { expect, test } from 'vitest';
import type { Metadata } from './sessionMetadata';
import {
  formatLastSeen,
  formatOSPlatform,
  getSessionAvatarId,
  getSessionName,
  getSessionSubtitle,
} from './sessionPresentation';

const session = (metadata: Partial<Metadata>) => ({
  id: 'session',
  metadata: { path: '/home/me/proj/', host: 'mac', ...metadata },
});

// The cases follow the order of the fallbacks: own name, task name, prompt cut to 80 characters,
// last folder. A Windows path has no slash to split at and stays whole, and `/` yields only empty
// segments. A source's name outranks the session's own; `constructor` exists on every plain object
// by inheritance, but only the map's own labels count.
test.each([
  [{ name: '  新对话 ' }, 'New Chat'],
  [{ name: ' Beds ', scheduledTaskName: 'Watering' }, 'Beds'],
  [{ name: ' ', scheduledTaskName: 'Watering', scheduledTaskPrompt: 'Water the beds' }, 'Watering'],
  [{ scheduledTaskPrompt: 'x'.repeat(100) }, 'x'.repeat(80)],
  [{}, 'proj'],
  [{ path: 'C:\\beds\\' }, 'C:\\beds\\'],
  [{ path: '/' }, 'unknown'],
  [{ name: 'Beds', dutySource: ' mail ', dutySourceLabels: { mail: { displayName: 'Post' } } }, 'Post'],
  [{ name: 'Beds', dutySource: 'constructor', dutySourceLabels: {} }, 'constructor'],
])('a session of %o is called %s', (metadata, expected) => {
  expect(getSessionName(session(metadata))).toBe(expected);
});

test('the subtitle shows the folder and the model that the platform supplies', () => {
  const metadata = { path: '/home/me/proj', homeDir: '/home/me' };
  expect(getSessionSubtitle(session(metadata))).toBe('~/proj');
  expect(getSessionSubtitle(session({ ...metadata, proxyModelId: 'mini' }))).toBe('~/proj · mini');
});

// A blank `modelId` gives way to the proxy's, but an unknown one doesn't: `own-model` has no
// avatar, and `kimi-k2` is not tried after it. Machine and path come next, and without a machine
// the session's id remains.
test.each([
  [{ avatarId: ' fox ', modelId: 'kimi-k2' }, 'fox'],
  [{ modelId: ' ', proxyModelId: 'proxy-kimi-k2' }, 'kimi'],
  [{ modelId: 'own-model', proxyModelId: 'kimi-k2', machineId: 'm', path: '/p' }, 'm:/p'],
  [{}, 'session'],
])('the avatar for %o is %s', (metadata, expected) => {
  expect(getSessionAvatarId(session(metadata))).toBe(expected);
});

const SECOND = 1000;
const DAY = 24 * 60 * 60 * SECOND;
/**
 * Months count from 0, so this is June; noon local time keeps the dates computed from it away from
 * midnight.
 */
const NOW = new Date(2026, 5, 15, 12).getTime();

// Each unit is rounded down, so one second short of a day is 23 hours and one short of a week is 6
// days. The negative value lies in the future.
test.each([
  [-DAY, 'just now'],
  [59 * SECOND, 'just now'],
  [60 * SECOND, '1 minute ago'],
  [DAY - SECOND, '23 hours ago'],
  [DAY, '1 day ago'],
  [7 * DAY - SECOND, '6 days ago'],
])('%i ms ago is %s', (elapsed, expected) => {
  expect(formatLastSeen(NOW - elapsed, false, NOW)).toBe(expected);
});

test('from a week on the date is given, with the year when it is another one', () => {
  // Seven days before the 15th is the 8th, hence the digit looked for.
  expect(formatLastSeen(NOW - 7 * DAY, false, NOW)).toMatch(/8/);
  expect(formatLastSeen(NOW - 7 * DAY, false, NOW)).not.toMatch(/2026/);
  expect(formatLastSeen(NOW - 365 * DAY, false, NOW)).toMatch(/2025/);
});

test('an operating system is named as its makers do, an unknown one as it came', () => {
  // The lookup ignores case, which is why `Darwin` is found; empty and missing values both give an
  // empty text.
  expect(['Darwin', 'plan9', '', undefined].map(formatOSPlatform)).toEqual(['macOS', 'plan9', '', '']);
});
