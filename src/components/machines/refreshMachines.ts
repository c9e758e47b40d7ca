import { loadSync } from '@/sync/engine/lazySync';

/** Loads the account's machines again. */
export async function refreshMachines(): Promise<void> {
  const { sync } = await loadSync();
  await sync.refreshMachines();
}
