import { refreshMachineSnapshot } from '@/sync/engine/machineSnapshot';
import { useMachineSnapshot } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import { useKeyedLoad } from './useKeyedLoad';

/** How a machine stands, by its last snapshot. It is asked for one when there is none yet, and on request. */
export function useMachineSnapshotRefresh(machineId: string | null | undefined) {
  const snapshot = useMachineSnapshot(machineId);
  const { loading, error, reload } = useKeyedLoad(machineId, async (id, { force }) => {
    if (force || !storage.getState().machineSnapshots.has(id)) await refreshMachineSnapshot(id);
  });
  return { snapshot, loading, error, refresh: reload };
}
