/*
 * Covers the remembered home persona, the remembered home machine and the choice of home mode. The
 * first two are stored under the current scope, so tests switch accounts to show that the values
 * stay apart. The mode is a pure function of its three arguments and needs no store.
 */
import { beforeEach, expect, test } from 'vitest';
import { openKeyValueStore } from '@/platform/keyValueStore';
import {
  configureMobileCacheScope,
  encodeScopedKey,
  mobileCacheScope,
  resetMobileCacheScope,
} from './cacheScope';
import {
  clearWobbaHomeSnapshots,
  forgetWobbaHomeSnapshot,
  loadHomeMachineId,
  loadWobbaHomeSnapshot,
  saveHomeMachineId,
  saveWobbaHomeSnapshot,
  wobbaHomeModeWithSnapshot,
} from './wobbaHomeSnapshot';

beforeEach(resetMobileCacheScope);

test('the home persona of a machine is remembered whole, if it has a main thread', () => {
  const wobba = { id: 'w1', mainThreadId: 't1', name: 'Wob' };
  // Has no effect, as there is no scope yet; the null after signing in confirms it.
  saveWobbaHomeSnapshot('laptop', wobba);
  configureMobileCacheScope('https://a.test', 'ann');
  expect(loadWobbaHomeSnapshot('laptop')).toBeNull();

  saveWobbaHomeSnapshot('laptop', wobba);
  // A persona without a main thread is ignored and doesn't replace w1, whose extra name field also
  // survives the round trip.
  saveWobbaHomeSnapshot('laptop', { id: 'w2', mainThreadId: null });
  expect(loadWobbaHomeSnapshot('laptop')?.wobba).toEqual(wobba);
  forgetWobbaHomeSnapshot('laptop');
  expect(loadWobbaHomeSnapshot('laptop')).toBeNull();
});

test('the machine of the home is remembered for each account, until a sign-out clears it', () => {
  configureMobileCacheScope('https://a.test', 'ann');
  saveHomeMachineId('laptop');
  configureMobileCacheScope('https://a.test', 'bob');
  // The machine id is also held in memory, tied to the cache generation. Bob must not get the
  // value held for ann.
  expect(loadHomeMachineId()).toBe('');
  saveHomeMachineId('desk');
  configureMobileCacheScope('https://a.test', 'ann');
  expect(loadHomeMachineId()).toBe('laptop');

  clearWobbaHomeSnapshots();
  expect(loadHomeMachineId()).toBe('');
  // Clearing must also drop the value in memory: if it still counted as saved, this save of the
  // same id could be skipped.
  saveHomeMachineId('laptop');
  expect(loadHomeMachineId()).toBe('laptop');
});

test('a stored persona without a main thread is deleted when it is read', () => {
  configureMobileCacheScope('https://a.test', 'ann');
  const store = openKeyValueStore('wobba-home-snapshot');
  const key = encodeScopedKey([mobileCacheScope(), 'laptop']);
  // The time is current, so only the empty thread id can make the record invalid, not its age.
  store.set(key, JSON.stringify({ savedAt: Date.now(), wobba: { id: 'w1', mainThreadId: '' } }));
  expect(loadWobbaHomeSnapshot('laptop')).toBeNull();
  expect(store.getString(key)).toBeUndefined();
});

// The first row meets all three conditions for showing the snapshot; each of the others breaks
// exactly one.
test.each([
  ['pending', 'unknown', true, { mode: 'wobba', offline: true }],
  ['pending', 'unknown', false, { mode: 'pending', offline: false }],
  ['pending', 'supported', true, { mode: 'pending', offline: false }],
  ['legacy', 'unknown', true, { mode: 'legacy', offline: false }],
])('home mode %s with capability %s and snapshot %s', (mode, capability, hasSnapshot, expected) => {
  expect(wobbaHomeModeWithSnapshot(mode, capability, hasSnapshot)).toEqual(expected);
});
