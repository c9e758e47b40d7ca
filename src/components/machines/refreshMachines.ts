import { loadSync } from '@/sync/engine/lazySync';

/** Reads the account's machines again. */
export async function refreshMachines(): Promise<void> {
  const { sync } = await loadSync();
  await sync.refreshMachines();
}
