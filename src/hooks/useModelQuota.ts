import { moneySurfaceVisible } from '@/config/storefrontPolicy';
import { fetchBalanceStatus } from '@/sync/api/apiBalance';
import { refreshMachineSnapshot } from '@/sync/engine/machineSnapshot';
import { machineSnapshotIsFresh } from '@/sync/machines/machineSnapshotFreshness';
import type { ModelSourcesData } from '@/sync/models/modelSources';
import { vendorQuotasOf } from '@/sync/models/vendorQuota';
import { useMachineSnapshot } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { useBalanceNews } from './useBalanceStatus';
import { useKeyedLoad } from './useKeyedLoad';

export type ModelQuotaState = Pick<
  ModelSourcesData,
  'vendorQuota' | 'managedBalance' | 'managedBalanceStatus'
> & {
  /** Has the machine read the quotas of its vendors anew. */
  retry: () => void;
};

/**
 * What is left of the quotas behind a machine's models, for a screen that lists them. What can't be read stays as it was.
 * @param subscriptions whether any of the models has a quota that the machine reads
 */
export function useModelQuota(
  machineId: string | null | undefined,
  { subscriptions, signedIn }: { subscriptions: boolean; signedIn: boolean },
): ModelQuotaState {
  const snapshot = useMachineSnapshot(machineId);
  const { reload } = useKeyedLoad(subscriptions ? machineId : null, async (id, { force }) => {
    if (force || !machineSnapshotIsFresh(id)) await refreshMachineSnapshot(id);
  });
  // Read once: a dialog lies outside of the navigator, which `useBalanceStatus` needs to poll.
  const hasBalance = signedIn && moneySurfaceVisible();
  const ofServer = useKeyedLoad(hasBalance ? 'balance' : null, () => fetchBalanceStatus());
  const { data: balance, loading } = ofServer;
  useBalanceNews(ofServer.reload);

  const balanceText = () => {
    if (balance) return t('balance.amount', { amount: balance.balanceYuan.toFixed(2) });
    return loading ? t('balance.loading') : null;
  };
  return {
    vendorQuota: machineId ? vendorQuotasOf(snapshot) : null,
    managedBalance: balanceText(),
    managedBalanceStatus: balance ?? null,
    retry: () => void reload(),
  };
}
