/** The persona that was shared with last, for each account and machine, and which one a new share begins with. */
import { type KeyValueStore, openKeyValueStore } from '@/platform/keyValueStore';

export const shareStore: KeyValueStore = openKeyValueStore('share');

type Id = string | null | undefined;

/**
 * Without an account or a machine the store isn't read, and an empty stored id also counts as
 * none.
 */
export function readLastShareWobba(store: KeyValueStore, owner: Id, machineId: Id): string | null {
  return (owner && machineId && store.getString(keyOf(owner, machineId))) || null;
}

export function writeLastShareWobba(store: KeyValueStore, owner: Id, machineId: Id, wobbaId: Id): void {
  if (owner && machineId && wobbaId) store.set(keyOf(owner, machineId), wobbaId);
}

/**
 * An id that is no longer listed is passed over: with preferred 'x' missing and last used 'b'
 * listed, 'b' is chosen. Then come the default persona, the first one, and null for an empty list.
 */
export function initialShareWobba(
  wobbas: readonly { id: string; isDefault: boolean }[],
  preferredId: Id,
  lastUsedId: Id,
): string | null {
  const listed = [preferredId, lastUsedId].find((id) => wobbas.some((wobba) => wobba.id === id));
  return listed ?? wobbas.find(({ isDefault }) => isDefault)?.id ?? wobbas[0]?.id ?? null;
}

function keyOf(owner: string, machineId: string): string {
  return `share-last-wobba:${owner}:${machineId}`;
}
