import { hasUnknownMount } from '@/sync/personas/wobbaLookup';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore } from '@/sync/personas/wobbaStore';

export type PersonaCatchUp = (machineId: string, sessionIds: readonly string[]) => void;

/** Reads the personas again when something is mounted on one that is not known yet, once for each conversation. */
export function createPersonaCatchUp(): PersonaCatchUp {
  const asked = new Set<string>();
  return (machineId, sessionIds) => {
    const others = sessionIds.filter((id) => !asked.has(id));
    if (!hasUnknownMount(others, useWobbaStore.getState().wobbas)) return;
    for (const id of others) asked.add(id);
    // Until a later one succeeds, conversations go by their own titles.
    refreshWobbas(machineId).catch(() => {});
  };
}
