/*
 * Checks the store actions for machines on the one shared `storage`, so what a test applies is
 * still there in the next.
 */
import { expect, test, vi } from 'vitest';
import { machineSnapshotIsFresh } from '../machines/machineSnapshotFreshness';
import { storage } from './storage';
import type { Machine } from './types';

const machine = (id: string): Machine => ({
  id,
  seq: 1,
  createdAt: 1,
  updatedAt: 1,
  active: true,
  activeAt: 1,
  metadata: null,
  metadataVersion: 1,
  hostState: null,
  hostStateVersion: 0,
});

test('a machine list is merged into the current one or replaces it', () => {
  const { applyMachines } = storage.getState();
  const ids = () => [...storage.getState().machines.keys()];
  applyMachines([machine('a'), machine('b')]);
  applyMachines([machine('c')]);
  expect(ids()).toEqual(['a', 'b', 'c']);
  applyMachines([machine('b')], true);
  expect(ids()).toEqual(['b']);
  applyMachines([], true);
  expect(ids()).toEqual([]);
});

test("a machine's new quota replaces all that it reported before, and no other machine's", () => {
  const { applyVendorQuota } = storage.getState();
  applyVendorQuota('a', { claude: 1, codex: 2 });
  // The id `ab` begins with `a`, so this entry would be lost if keys were matched by the bare id
  // instead of by `a:`.
  applyVendorQuota('ab', { claude: 3 });
  applyVendorQuota('a', { gemini: 4 });
  expect([...storage.getState().vendorQuota]).toEqual([
    ['ab:claude', 3],
    ['a:gemini', 4],
  ]);
});

test('a snapshot counts as fresh for 30 s', () => {
  vi.useFakeTimers({ now: 1000 });
  storage.getState().applyMachineSnapshot('a', { balance: 1 });
  // The snapshot is noted at 1000, so the first time is 29,999 ms later and still fresh. The
  // second is exactly 30,000 ms later and no longer counts.
  expect([30_999, 31_000].map((now) => machineSnapshotIsFresh('a', now))).toEqual([true, false]);
  // No snapshot was ever applied for `b`.
  expect(machineSnapshotIsFresh('b')).toBe(false);
  vi.useRealTimers();
});
