import { expect, test, vi } from 'vitest';
import { defaultKeyValueStore, openKeyValueStore } from '@/platform/keyValueStore';
import { getClientInstallationId } from './clientInstallationId';

test('the id outlives signing out, and is null where the device can’t keep it', async () => {
  const id = await getClientInstallationId();
  defaultKeyValueStore.clearAll();
  expect(await getClientInstallationId()).toBe(id);

  const store = openKeyValueStore('client-installation');
  store.clearAll();
  vi.spyOn(store, 'set').mockImplementation(() => {
    throw new Error('store full');
  });
  expect(await getClientInstallationId()).toBeNull();
});
