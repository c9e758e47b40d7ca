import { useAuth } from '@/auth/AuthContext';
import { isPageBuilt } from '@/components/wobba/upcomingPages';
import { hostedConsoleLinkAllowed, iapTopUpRequired, moneySurfaceVisible } from '@/config/storefrontPolicy';
import { useBalanceStatus } from '@/hooks/useBalanceStatus';
import { getHostedConsoleUrl } from '@/sync/server/serverConfig';
import { isOfficialHostedCloud } from '@/sync/server/serverRegion';
import { useLocalMachineId, useMachineSnapshot } from '@/sync/store/machineHooks';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { navigateToSettings } from '../navigateToSettings';
import { settingsHref } from '../settingsDestinations';
import { type QuotaCardProps, quotaTopUpTarget, type TopUpTarget } from './quotaCardModel';
import { resolveSettingsBalanceYuan } from './yuan';

/** The balance of the signed-in account, and the way to add to it. */
export function useSettingsQuotaCardProps(): QuotaCardProps {
  const signedIn = !!useAuth().credentials?.token.trim();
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

function topUpAction(target: TopUpTarget): (() => void) | undefined {
  // Where no browser opens, nothing happens.
  if (target === 'console') return () => void openExternalUrl(getHostedConsoleUrl()).catch(() => {});
  // Without it, no page of the app adds to the balance.
  if (!isPageBuilt(settingsHref('topup'))) return undefined;
  return () => navigateToSettings(target === 'iap' ? 'topup' : 'usage');
}
