import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { refreshMachineSnapshot } from '@/sync/engine/machineSnapshot';
import { machineSnapshotIsFresh } from '@/sync/machines/machineSnapshotFreshness';
import { useMachineSnapshot } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';

/**
 * The latest snapshot of a machine's state. It is loaded when there is none yet, and by `refresh`, which without
 * `force` does nothing while the snapshot is fresh.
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
