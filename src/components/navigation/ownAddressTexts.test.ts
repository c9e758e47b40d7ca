/*
 * Checks that a text counts once the app has noted it, that this outlasts a reload, and that the
 * tab's memory doesn't hold it in readable form.
 */
import { expect, test, vi } from 'vitest';
import { noteAddressText, ownAddressText } from './ownAddressTexts';

/**
 * Hoisted because the mock's factory is moved above the imports and needs it.
 */
const tab = vi.hoisted(() => new Map<string, string | null>());
vi.mock('@/platform/tabMemory', () => ({
  readTabMemory: (key: string) => tab.get(key) ?? null,
  writeTabMemory: (key: string, note: string | null) => tab.set(key, note),
}));

test('only what the app wrote into an address counts, also after a reload', async () => {
  expect(ownAddressText('Your session has expired')).toBe('');
  noteAddressText('Sow the beans');
  expect(ownAddressText('Sow the beans')).toBe('Sow the beans');

  // The new module has no hashes in memory and must read them from the map, which the reset leaves
  // alone.
  vi.resetModules();
  const reloaded = await import('./ownAddressTexts');
  expect(reloaded.ownAddressText('Sow the beans')).toBe('Sow the beans');
  expect(reloaded.ownAddressText('Sow the beans now')).toBe('');
  expect([...tab.values()].join()).not.toContain('beans');
});
