/** Prepares the remaining quota of a conversation's model for the strip below it. */
import type { LlmProfile } from '@/sync/models/llmProfile';
import { isSubscriptionModel, subscriptionVendorId } from '@/sync/models/modelFilters';
import { quotaResetsIn, quotaWindowLabel } from '@/sync/models/quotaTexts';
import { primaryQuotaReading, type VendorQuota } from '@/sync/models/vendorQuota';
import { t } from '@/text';

export type ModelQuotaSource =
  | { kind: 'none' }
  /** The shared quota of a team, as text. */
  | { kind: 'summary'; text: string }
  | { kind: 'vendor'; vendor: string }
  | { kind: 'unsupported' }
  | { kind: 'balance' };

export type VendorStripView =
  | { kind: 'loading' }
  | { kind: 'error'; message: string }
  | {
      kind: 'reading';
      title: string;
      remainingPercent: number;
      valueText: string;
      resetText: string | null;
      tone: 'critical' | 'low' | 'normal';
      stale: boolean;
    }
  | { kind: 'empty' };

const CRITICAL_USED_PERCENT = 90;
const LOW_USED_PERCENT = 70;

type QuotaModel = Pick<
  LlmProfile,
  'id' | 'quotaSummary' | 'quotaVendor' | 'quotaUnsupported' | 'isProxy' | 'isSubscription'
>;

export function modelQuotaSource(
  model: QuotaModel | null | undefined,
  moneyVisible: boolean,
): ModelQuotaSource {
  if (!model) return { kind: 'none' };
  const text = model.quotaSummary?.trim();
  if (text) return { kind: 'summary', text };
  const isSubscription = isSubscriptionModel(model);
  const vendor = isSubscription ? subscriptionVendorId(model) : model.quotaVendor?.trim();
  if (vendor) return { kind: 'vendor', vendor };
  if (isSubscription) return { kind: 'none' };
  if (model.quotaUnsupported) return { kind: 'unsupported' };
  return { kind: model.isProxy && moneyVisible ? 'balance' : 'none' };
}

/** @param message why the latest attempt to read the quota failed */
export function vendorQuotaStripView(
  quota: VendorQuota | null,
  message: string | null,
  now = Date.now(),
  modelId: string | null = null,
): VendorStripView {
  if (!quota) return message ? { kind: 'error', message } : { kind: 'loading' };
  if (quota.error) return { kind: 'error', message: quota.error };
  const reading = primaryQuotaReading(quota, modelId);
  if (!reading) return { kind: 'empty' };
  const { key, kind, usedPercent, remainingPercent, remainingAmount, resetsAt } = reading;
  const stale = quota.stale === true;
  const value = remainingAmount
    ? t('quota.remainingAmount', { amount: remainingAmount })
    : t('quota.remainingPercent', { value: remainingPercent });
  return {
    kind: 'reading',
    title: kind === 'window' ? quotaWindowLabel(key) : key,
    remainingPercent,
    valueText: stale ? value + t('quota.staleSuffix') : value,
    resetText: quotaResetsIn(resetsAt, now),
    tone: toneOf(usedPercent),
    stale,
  };
}

/** The percentage for the bar above a team's quota, or null for no bar. */
export function summaryBarPercent({ text, exhausted }: { text: string; exhausted: boolean }): number | null {
  if (exhausted) return 0;
  const [, percent] = /(\d+)\s*%/.exec(text) ?? [];
  return percent === undefined ? null : Number(percent);
}

function toneOf(usedPercent: number) {
  if (usedPercent >= CRITICAL_USED_PERCENT) return 'critical';
  return usedPercent >= LOW_USED_PERCENT ? 'low' : 'normal';
}
