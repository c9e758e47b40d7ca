import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { refreshMachineSnapshot } from '@/sync/engine/machineSnapshot';
import { machineSnapshotIsFresh } from '@/sync/machines/machineSnapshotFreshness';
import { vendorQuotasOf } from '@/sync/models/vendorQuota';
import { useMachineSnapshot } from '@/sync/store/machineHooks';

/**
 * What is left of the quotas that a machine reads from the vendors of its models. They are loaded only if one of the
 * models shown has such a quota, and not while the machine's last snapshot is fresh. After a failure the old quotas
 * stay.
 */
export function useVendorQuotas(machineId: string | null | undefined, hasQuota: boolean) {
  const quotas = vendorQuotasOf(useMachineSnapshot(machineId));
  const { error, reload } = useKeyedLoad(hasQuota ? machineId : null, async (id, { force }) => {
    if (force || !machineSnapshotIsFresh(id)) await refreshMachineSnapshot(id);
  });
  return { quotas, error, reload };
}
