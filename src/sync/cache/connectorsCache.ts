/** The disk store of the connectors hub. Clearing it clears the hub's memory, too. */
import type { KeyValueStore } from '@/platform/keyValueStore';
import { errorText } from '@/utils/errorText';
import { createListeners } from '@/utils/listeners';
import { frontendLog } from '@/utils/tauri';
import { openStoreOnce } from './openStoreOnce';

export const CONNECTORS_SWR_STORE_ID = 'connectors-swr-cache';

const memoryPurges = createListeners('connectors cache purge');

export const getConnectorsSwrDisk: () => KeyValueStore | null = openStoreOnce(CONNECTORS_SWR_STORE_ID);

export function registerConnectorsMemoryPurge(purge: () => void): () => void {
  return memoryPurges.subscribe(purge);
}

export function clearConnectorsSwrCache(): void {
  // A sign-out runs this first: neither a failing store nor a failing purge may keep it from the rest of its wipe.
  try {
    getConnectorsSwrDisk()?.clearAll();
  } catch (error) {
    frontendLog(`connectors cache: clearing failed: ${errorText(error)}`, 'warn');
  }
  memoryPurges.emit();
}
