import { hasUnknownMount } from '@/sync/personas/wobbaLookup';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore } from '@/sync/personas/wobbaStore';

export type PersonaCatchUp = (machineId: string, sessionIds: readonly string[]) => void;

/** Reloads the personas when a source is mounted on one that isn't known yet, once for each conversation. */
export function createPersonaCatchUp(): PersonaCatchUp {
  const requested = new Set<string>();
  return (machineId, sessionIds) => {
    const others = sessionIds.filter((id) => !requested.has(id));
    if (!hasUnknownMount(others, useWobbaStore.getState().wobbas)) return;
    for (const id of others) requested.add(id);
    // Until a later reload succeeds, conversations show their own titles.
    refreshWobbas(machineId).catch(() => {});
  };
}
