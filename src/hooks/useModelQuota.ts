import { moneySurfaceVisible } from '@/config/storefrontPolicy';
import type { ModelSourcesData } from '@/sync/models/modelSources';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import { useBalanceInDialog } from './useBalanceStatus';
import { useVendorQuotas } from './useVendorQuotas';

export type ModelQuotaState = Pick<
  ModelSourcesData,
  'vendorQuota' | 'managedBalance' | 'managedBalanceStatus'
> & {
  /** Has the machine read the quotas of its vendors again. */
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
  const { quotas, reload } = useVendorQuotas(machineId, subscriptions);
  const { data: balance, loading } = useBalanceInDialog({ enabled: signedIn && moneySurfaceVisible() });

  const balanceText = () => {
    if (balance) return t('balance.amount', { amount: formatNumber(balance.balanceYuan, 2) });
    return loading ? t('balance.loading') : null;
  };
  return {
    vendorQuota: machineId ? quotas : null,
    managedBalance: balanceText(),
    managedBalanceStatus: balance ?? null,
    retry: () => void reload(),
  };
}
