/*
 * Runs the recent session snapshots against the key-value store, from remembering to listing,
 * loading and forgetting. The tests share the module's cache scope, so their order matters: the
 * first needs the app still in local mode and ends signed in as ann. The later ones therefore work
 * on ann's list.
 */
import { beforeEach, expect, test } from 'vitest';
import { openKeyValueStore } from '@/platform/keyValueStore';
import { configureMobileCacheScope, resetMobileCacheScope } from './cacheScope';
import {
  clearRecentSessionSnapshots,
  forgetRecentSession,
  loadRecentSession,
  recentSessionIds,
  rememberRecentSession,
} from './recentSessions';

const session = (id: string, machineId = 'laptop') => ({
  id,
  metadata: { machineId },
  draft: 'unsent',
  title: id,
});

// Empties the lists of all scopes, but leaves the scope itself as the test before set it.
beforeEach(clearRecentSessionSnapshots);

// The only test here that signs in: until then the app is in local mode.
test('local mode remembers sessions without an account; after a sign-out nothing is remembered', () => {
  rememberRecentSession(session('local'));
  expect(recentSessionIds()).toEqual(['local']);
  configureMobileCacheScope('https://a.test', 'ann');
  expect(recentSessionIds()).toEqual([]);
  resetMobileCacheScope();
  rememberRecentSession(session('s1'));
  configureMobileCacheScope('https://a.test', 'ann');
  expect(recentSessionIds()).toEqual([]);
});

test('the thirty sessions opened last are remembered, newest first and without what was unsent', () => {
  // Indexes 0 to 30 make 31 sessions, so s0 drops out. Opening s5 again moves it to the front
  // instead of adding a second entry. The next id alone fills the 65,536 characters allowed for a
  // snapshot, and the last session has no machine, so neither is stored.
  for (let index = 0; index <= 30; index++) rememberRecentSession(session(`s${index}`));
  rememberRecentSession(session('s5'));
  rememberRecentSession(session('x'.repeat(65_536)));
  rememberRecentSession({ id: 'nowhere' });
  expect(recentSessionIds().slice(0, 3)).toEqual(['s5', 's30', 's29']);
  expect(recentSessionIds()).toHaveLength(30);
  expect(loadRecentSession('s5')).toEqual({ id: 's5', metadata: { machineId: 'laptop' }, title: 's5' });
});

test('a session id on two machines is found only with its machine, and forgotten on both', () => {
  rememberRecentSession(session('s1', 'laptop'));
  rememberRecentSession(session('s1', 'desktop'));
  expect(loadRecentSession('s1')).toBeNull();
  expect(loadRecentSession('s1', 'desktop')?.metadata?.machineId).toBe('desktop');
  forgetRecentSession('s1');
  expect(recentSessionIds()).toEqual([]);
});

test('entries that are not well formed are passed over', () => {
  rememberRecentSession(session('s1'));
  const store = openKeyValueStore('recent-session-snapshots');
  const [key = ''] = store.getAllKeys();
  const good = JSON.parse(store.getString(key) ?? '');
  // The first entry fails because its two ids differ, s2 against s3; the entry for s1 survives
  // beside it.
  store.set(key, JSON.stringify([{ id: 's2', savedAt: 1, session: { id: 's3' } }, null, ...good]));
  expect(recentSessionIds()).toEqual(['s1']);
  store.set(key, '{');
  expect(recentSessionIds()).toEqual([]);
});
