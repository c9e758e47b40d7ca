/*
 * Checks what a session row keeps when it is cached, and which lists can be seen from which
 * account. Saving and loading go through the real store, under keys made from the current scope
 * and the machine. Each test starts without a scope, so it must configure one before anything is
 * stored.
 */
import { beforeEach, expect, test } from 'vitest';
import { configureMobileCacheScope, resetMobileCacheScope } from './cacheScope';
import {
  cachedSessionListMachineIds,
  loadSessionListCache,
  rowForCache,
  saveSessionListCache,
} from './sessionListCache';

beforeEach(resetMobileCacheScope);

test('a row keeps what lasts, and no more of a task prompt than a title shows', () => {
  const session = {
    id: 's1',
    title: 'Build',
    metadata: { machineId: 'laptop', path: '/src', scheduledTaskPrompt: 'x'.repeat(81) },
    draft: 'unsent',
    promptSuggestions: ['go on'],
    latestUsage: {},
    presence: 'online',
    thinking: true,
    thinkingAt: 5,
    thinkingStatus: 'compressing',
  };
  // The strict comparison also fails on a dropped field that is left behind as undefined. The
  // prompt is cut from 81 to 80 characters.
  expect(rowForCache(session)).toStrictEqual({
    id: 's1',
    title: 'Build',
    metadata: { machineId: 'laptop', path: '/src', scheduledTaskPrompt: 'x'.repeat(80) },
    thinking: false,
    thinkingAt: 0,
  });
});

test('each machine of the account has its list, without rows of other machines', () => {
  const row = { id: 's1', metadata: { machineId: 'laptop' } };
  saveSessionListCache('laptop', [row]);
  // Without a scope there is no key, so the save above wrote nothing.
  expect([loadSessionListCache('laptop'), cachedSessionListMachineIds()]).toEqual([null, []]);

  configureMobileCacheScope('https://a.test', 'ann');
  saveSessionListCache('laptop', [row, { id: 's2', metadata: { machineId: 'desktop' } }, { id: 's3' }]);
  expect(cachedSessionListMachineIds()).toEqual(['laptop']);
  // Rows are filtered on loading: s2 belongs to desktop and s3 names no machine.
  expect(loadSessionListCache('laptop')?.map(({ id }) => id)).toEqual(['s1']);
  configureMobileCacheScope('https://a.test', 'bob');
  expect(cachedSessionListMachineIds()).toEqual([]);
});

test('a list that has grown too long removes the older one', () => {
  configureMobileCacheScope('https://a.test', 'ann');
  saveSessionListCache('laptop', []);
  // The id alone has 4,194,304 characters, the whole allowance, so its JSON is too long and the
  // empty list saved before goes as well.
  saveSessionListCache('laptop', [{ id: 'x'.repeat(4_194_304), metadata: null }]);
  expect(cachedSessionListMachineIds()).toEqual([]);
});
