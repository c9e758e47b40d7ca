/** Determines the texts of the balance card in the settings, and where its button leads. */
import { type BalanceTone, balanceTone, formatYuan } from '@/components/models/quota/yuan';
import { t } from '@/text';

export type QuotaCardProps = {
  signedIn: boolean;
  /** Whether the edition shows prices and balances at all. */
  billed: boolean;
  balanceYuan: number | null;
  totalTopUp: number | null;
  totalUsed: number | null;
  onTopUp: () => void;
};

export type QuotaCardModel = {
  title: string;
  balanceText: string;
  balanceTone: BalanceTone;
  detailText: string | null;
  actionLabel: string;
};

export type TopUpTarget = 'iap' | 'console' | 'usage';

export function quotaTopUpTarget({
  signedIn,
  officialHostedCloud,
  consoleLinkAllowed,
  iapRequired,
}: {
  signedIn: boolean;
  officialHostedCloud: boolean;
  consoleLinkAllowed: boolean;
  iapRequired: boolean;
}): TopUpTarget {
  if (!signedIn) return 'usage';
  if (iapRequired) return 'iap';
  return officialHostedCloud && consoleLinkAllowed ? 'console' : 'usage';
}

/** Returns null if there is no balance to show. */
export function quotaCardModel({
  signedIn,
  billed,
  balanceYuan,
  totalTopUp,
  totalUsed,
}: Omit<QuotaCardProps, 'onTopUp'>): QuotaCardModel | null {
  if (!signedIn || !billed || !isAmount(balanceYuan)) return null;
  const totals = [
    isAmount(totalTopUp) && t('i18nFinal.totalTopUp', { amount: formatYuan(totalTopUp) }),
    isAmount(totalUsed) && t('i18nFinal.totalUsed', { amount: formatYuan(totalUsed) }),
  ];
  return {
    title: t('i18nFinal.accountBalance'),
    balanceText: formatYuan(balanceYuan),
    balanceTone: balanceTone(balanceYuan),
    detailText: totals.filter(Boolean).join(' · ') || null,
    actionLabel: t('i18nFinal.addBalance'),
  };
}

function isAmount(value: number | null): value is number {
  return Number.isFinite(value);
}
