import { resolveSettingsBalanceYuan } from '@/components/models/quota/yuan';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { hostedConsoleLinkAllowed, iapTopUpRequired, moneySurfaceVisible } from '@/config/storefrontPolicy';
import { useBalanceStatus } from '@/hooks/useBalanceStatus';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { isOfficialHostedCloud } from '@/sync/server/serverRegion';
import { useLocalMachineId, useMachineSnapshot } from '@/sync/store/machineHooks';
import { openCloudAccountPage } from '@/sync/topUp/cloudAccount';
import { type QuotaCardProps, quotaTopUpTarget, type TopUpTarget } from './quotaCardModel';

/** Returns the balance of the current account, and the action that tops it up. */
export function useSettingsQuotaCardProps(): QuotaCardProps {
  const signedIn = useIsSignedIn();
  const { data: status } = useBalanceStatus();
  const snapshot = useMachineSnapshot(useLocalMachineId());

  const target = quotaTopUpTarget({
    signedIn,
    officialHostedCloud: isOfficialHostedCloud(),
    consoleLinkAllowed: hostedConsoleLinkAllowed(),
    iapRequired: iapTopUpRequired(),
  });

  return {
    signedIn,
    billed: moneySurfaceVisible(),
    balanceYuan: resolveSettingsBalanceYuan(snapshot, status?.balanceYuan),
    totalTopUp: status?.totalTopUp ?? null,
    totalUsed: status?.totalUsed ?? null,
    onTopUp: topUpAction(target),
  };
}

function topUpAction(target: TopUpTarget): () => void {
  // If no browser can be opened, nothing happens.
  if (target === 'console') return () => void openCloudAccountPage().catch(() => {});
  return () => navigateToSettings(target === 'iap' ? 'topup' : 'usage');
}
