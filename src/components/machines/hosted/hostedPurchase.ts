/** Prices and texts for renting a machine. */
import { hostedSiteDomain } from '@/config/siteSettings';
import type { HostedPurchase } from '@/sync/api/apiHostedMachines';
import {
  formatPlanTitle,
  type HostPlan,
  listPriceYuan,
  round2,
  savingYuan,
  totalPriceYuan,
} from '@/sync/machines/hostedPlans';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';

/**
 * The tuple is constant, so its element type is the union 1 | 3 | 6 | 12 rather than any number.
 */
export const HOSTED_TERM_MONTHS = [1, 3, 6, 12] as const;

export type PurchaseFigures = {
  total: number;
  list: number;
  saving: number;
  /** Null while the balance isn't known. */
  balanceAfter: number | null;
  /**
   * True only for a billed purchase whose known balance would fall below zero. A balance that ends
   * at exactly 0 is enough.
   */
  insufficient: boolean;
};

/**
 * Without a plan the three prices are 0 and the balance is only rounded. With a balance of 100 and
 * a total of 120.5, balanceAfter is -20.5, which counts as insufficient if billed is true. With
 * billed false the same numbers don't.
 */
export function purchaseFigures(
  plan: HostPlan | undefined,
  { months, balance, billed }: { months: number; balance: number | null; billed: boolean },
): PurchaseFigures {
  const total = plan ? totalPriceYuan(plan, months) : 0;
  // An unknown balance stays null. Counting it as 0 would make each billed plan with a price look
  // unaffordable.
  const balanceAfter = balance === null ? null : round2(balance - total);
  return {
    total,
    list: plan ? listPriceYuan(plan, months) : 0,
    saving: plan ? savingYuan(plan, months) : 0,
    balanceAfter,
    insufficient: billed && balanceAfter !== null && balanceAfter < 0,
  };
}

/** Returns the address of a new site, with its domain if the platform assigns one. */
export function siteAddress(prefix: string, isPrivateDeployment: boolean): string {
  return isPrivateDeployment ? prefix : `${prefix}.${hostedSiteDomain}`;
}

export function purchaseConfirmation({
  plan,
  months,
  region,
  prefix,
  total,
  billed,
  isPrivateDeployment,
}: {
  plan: HostPlan;
  months: number;
  region: string;
  prefix: string;
  total: number;
  billed: boolean;
  isPrivateDeployment: boolean;
}): { title: string; message: string; confirmText: string } {
  // Both questions share this part. The term appears only in a billed one, while the line break is
  // there in either case.
  const head = [
    formatPlanTitle(plan),
    billed ? t('i18nSettings.termInline', { count: months }) : '',
    '\n',
    t('i18nSettings.regionConfirm', { region }),
    isPrivateDeployment
      ? t('i18nSettings.prefixConfirm', { prefix })
      : t('i18nSettings.addressConfirm', { prefix }),
  ].join('');
  return billed
    ? {
        title: t('i18nSettings.confirmPurchase'),
        message: t('i18nSettings.purchaseConfirm', { head, amount: formatNumber(total, 2) }),
        confirmText: t('i18nSettings.confirmPayment'),
      }
    : {
        title: t('i18nSettings.confirmNewSite'),
        message: t('i18nSettings.createConfirm', { head }),
        confirmText: t('i18nSettings.confirmCreation'),
      };
}

export function purchaseResultText(
  { amountYuan, balanceAfter, siteUrl }: HostedPurchase,
  billed: boolean,
): string {
  // An amount or balance of 0 still counts as charged, because the test is for undefined.
  // TypeScript carries the checks in this constant into the branch below, so both values are
  // numbers there.
  const isCharged = billed && amountYuan !== undefined && balanceAfter !== undefined;
  const charge = isCharged
    ? t('i18nSettings.chargedResult', {
        amount: formatNumber(amountYuan, 2),
        balance: formatNumber(balanceAfter, 2),
      })
    : '';
  // An empty address is treated like a missing one.
  const next = siteUrl
    ? t('i18nSettings.provisionAddress', { url: siteUrl })
    : t('i18nSettings.theMachineIsBeingCreatedToStartAConversation');
  return charge + next;
}
