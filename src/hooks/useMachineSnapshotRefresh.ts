import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { refreshMachineSnapshot } from '@/sync/engine/machineSnapshot';
import { machineSnapshotIsFresh } from '@/sync/machines/machineSnapshotFreshness';
import { useMachineSnapshot } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';

/**
 * How a machine stands, by its last snapshot. The machine is asked for one when there is none yet, and on request.
 * Without `force`, a request does nothing while the snapshot is fresh.
 */
export function useMachineSnapshotRefresh(machineId: string | null | undefined) {
  const snapshot = useMachineSnapshot(machineId);
  const { loading, error, reload } = useKeyedLoad(machineId, async (id, { force }) => {
    if (force || !storage.getState().machineSnapshots.has(id)) await refreshMachineSnapshot(id);
  });
  const refresh = async ({ force = true } = {}) => {
    if (force || !machineSnapshotIsFresh(machineId ?? '')) await reload();
  };
  return { snapshot, loading, error, refresh };
}
