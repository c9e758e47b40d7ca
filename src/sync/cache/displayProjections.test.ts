/*
 * Runs the projection cache against its key-value store with a faked date, covering expiry, the
 * limits on length and number, and the separation of accounts. Each test starts with an empty
 * store and 'ann' signed in at time 0, and moves the clock itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openKeyValueStore } from '@/platform/keyValueStore';
import { configureMobileCacheScope, mobileCacheScope } from './cacheScope';
import {
  clearMobileProjectionCache,
  forgetMobileProjection,
  loadMobileProjection,
  saveMobileProjection,
} from './displayProjections';

const DAY_MS = 24 * 60 * 60 * 1000;
const store = openKeyValueStore('mobile-display-projections');
const signIn = (userId: string) => configureMobileCacheScope('https://a.test', userId);

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: 0 });
  // Clearing also ends the scope, so the sign-in has to come after it; otherwise nothing would be
  // saved.
  clearMobileProjectionCache();
  signIn('ann');
});
afterEach(() => vi.useRealTimers());

test('a projection is read for seven days and then deleted', () => {
  saveMobileProjection('laptop', 's1', { plan: null, artifacts: ['file'] });
  vi.setSystemTime(7 * DAY_MS);
  expect(loadMobileProjection('laptop', 's1')).toEqual({ plan: null, artifacts: ['file'], savedAt: 0 });
  // An age of exactly seven days is still valid; one millisecond more is not, and that read
  // deletes the record.
  vi.setSystemTime(7 * DAY_MS + 1);
  expect(loadMobileProjection('laptop', 's1')).toBeNull();
  expect(store.getAllKeys()).toEqual([]);
});

test('a projection of the future is not read until the clock is right again', () => {
  vi.setSystemTime(DAY_MS);
  saveMobileProjection('laptop', 's1', { plan: 'mine' });
  vi.setSystemTime(0);
  expect(loadMobileProjection('laptop', 's1')).toBeNull();
  vi.setSystemTime(DAY_MS);
  expect(loadMobileProjection('laptop', 's1')?.plan).toBe('mine');
});

test('a projection that is too long leaves the stored one', () => {
  saveMobileProjection('laptop', 's1', { plan: 'short' });
  // The limit applies to the JSON text, which the field names and quotes push beyond these 131,072
  // characters.
  saveMobileProjection('laptop', 's1', { plan: 'x'.repeat(131_072) });
  expect(loadMobileProjection('laptop', 's1')?.plan).toBe('short');
});

test('the thirty newest projections are kept', () => {
  // Having no readable time, it counts as saved at 0 and is the first to go.
  store.set('unreadable', '{');
  for (let index = 0; index <= 30; index++) {
    // The time runs backwards: s0 is saved at 31 and s30 at 1. Saving s29 makes 31 entries and
    // drops the unreadable one; saving s30 drops s30 itself, as the oldest.
    vi.setSystemTime(31 - index);
    saveMobileProjection('laptop', `s${index}`, {});
  }
  // At an earlier time s0 would be a record of the future and read as null.
  vi.setSystemTime(31);
  expect(store.getAllKeys()).toHaveLength(30);
  expect(loadMobileProjection('laptop', 's0')).not.toBeNull();
  expect(loadMobileProjection('laptop', 's30')).toBeNull();
});

test('forgetting a session reaches all its machines, and no other account', () => {
  // 'ann' comes last and stays signed in for the calls below.
  for (const userId of ['bob', 'ann']) {
    signIn(userId);
    for (const machineId of ['laptop', 'desktop']) saveMobileProjection(machineId, 's1', { plan: userId });
  }
  saveMobileProjection('laptop', 's2', {});
  forgetMobileProjection('s1');
  expect([loadMobileProjection('laptop', 's1'), loadMobileProjection('desktop', 's1')]).toEqual([null, null]);
  expect(loadMobileProjection('laptop', 's2')).not.toBeNull();
  signIn('bob');
  expect(loadMobileProjection('laptop', 's1')?.plan).toBe('bob');
});

test('after a sign-out nothing is left and nothing is stored', () => {
  saveMobileProjection('laptop', 's1', {});
  clearMobileProjectionCache();
  // Without a scope there is no key, so this save does nothing.
  saveMobileProjection('laptop', 's1', {});
  expect([mobileCacheScope(), store.getAllKeys()]).toEqual([null, []]);
});
