/*
 * Clears the connectors cache while its store can't be opened, and expects the memory purges to
 * run all the same.
 */
import { expect, test, vi } from 'vitest';
import {
  clearConnectorsSwrCache,
  getConnectorsSwrDisk,
  registerConnectorsMemoryPurge,
} from './connectorsCache';

/**
 * The mock factory is moved above the imports, so the function it uses must be hoisted with it.
 */
const openKeyValueStore = vi.hoisted(() =>
  vi.fn(() => {
    throw new Error('no storage');
  }),
);
vi.mock('@/platform/keyValueStore', () => ({ openKeyValueStore }));

test('clearing reaches every purge, though the store never opened and an earlier purge fails', () => {
  expect([getConnectorsSwrDisk(), getConnectorsSwrDisk()]).toEqual([null, null]);
  // The failed opening is remembered and not tried again.
  expect(openKeyValueStore).toHaveBeenCalledTimes(1);

  const purged: string[] = [];
  const unregister = registerConnectorsMemoryPurge(() => purged.push('gone'));
  registerConnectorsMemoryPurge(() => {
    purged.push('first');
    throw new Error('purge failed');
  });
  registerConnectorsMemoryPurge(() => purged.push('second'));
  unregister();
  clearConnectorsSwrCache();
  expect(purged).toEqual(['first', 'second']);
});
