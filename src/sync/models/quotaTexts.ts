/** What is left of a quota, in words and colours. Vendors report what is used up. */
import { t } from '@/text';
import { formatTimeOrMoment } from '@/text/formatMoment';
import { primaryQuotaReading, type VendorQuota } from './vendorQuota';

export const QUOTA_RED = '#FF3B30';
export const QUOTA_ORANGE = '#FF9500';
/** Nothing to worry about. */
export const QUOTA_GREY = '#8E8E93';

const RED_USED_PERCENT = 90;
const ORANGE_USED_PERCENT = 70;
const MINUTE_MS = 60_000;

const QUOTA_WINDOW_LABELS = new Map([
  ['fiveHour', () => t('quota.fiveHour')],
  ['weekly', () => t('quota.weekly')],
  ['weeklyOpus', () => t('quota.weeklyOpus')],
  ['weeklySonnet', () => t('quota.weeklySonnet')],
  ['weeklyOauthApps', () => t('quota.weeklyOauthApps')],
  ['monthly', () => t('quota.monthly')],
  ['mcpMonthly', () => t('quota.mcpMonthly')],
  ['overage', () => t('quota.overage')],
]);

/** A window that the app doesn't know is called what the machine calls it. */
export function quotaWindowLabel(key: string): string {
  return QUOTA_WINDOW_LABELS.get(key)?.() ?? key;
}

export function quotaUsageColor(usedPercent: number): string {
  if (usedPercent >= RED_USED_PERCENT) return QUOTA_RED;
  return usedPercent >= ORANGE_USED_PERCENT ? QUOTA_ORANGE : QUOTA_GREY;
}

/** A quota in one line of a list. Null is one that is still being read. */
export function vendorQuotaSummary(
  quota: VendorQuota | null,
  neutralColor: string,
  modelId?: string | null,
): { text: string; color: string; hasData: boolean } {
  if (!quota) return { text: '…', color: neutralColor, hasData: false };
  if (quota.error) return { text: t('quota.unavailable'), color: QUOTA_ORANGE, hasData: false };
  const reading = primaryQuotaReading(quota, modelId);
  if (!reading) return { text: t('quota.noData'), color: neutralColor, hasData: false };
  const { remainingAmount: amount, remainingPercent: value, usedPercent } = reading;
  const text = amount ? t('quota.remainingAmount', { amount }) : t('quota.remainingPercent', { value });
  return quota.stale
    ? { text: text + t('quota.staleSuffix'), color: QUOTA_ORANGE, hasData: true }
    : { text, color: quotaUsageColor(usedPercent), hasData: true };
}

/** Null without a time, or once it has passed. */
export function quotaResetsIn(resetsAt: number | null | undefined, now = Date.now()): string | null {
  const leftMs = (resetsAt ?? 0) * 1000 - now;
  if (!resetsAt || leftMs <= 0) return null;
  const minutes = Math.max(1, Math.round(leftMs / MINUTE_MS));
  if (minutes < 60) return t('quota.resetsInMinutes', { count: minutes });
  const hours = Math.round(minutes / 60);
  return hours < 48
    ? t('quota.resetsInHours', { count: hours })
    : t('quota.resetsInDays', { count: Math.round(hours / 24) });
}

/** Why the figures of a stale quota may be wrong. */
export function quotaStaleHint(
  { updatedAt, consecutiveFailures = 0 }: Pick<VendorQuota, 'updatedAt' | 'consecutiveFailures'>,
  now = Date.now(),
): string {
  const time = updatedAt && formatTimeOrMoment(updatedAt * 1000, now);
  const updated = time ? t('quota.dataUpdatedAt', { time }) : '';
  return consecutiveFailures > 0
    ? t('quota.staleFailures', { count: consecutiveFailures, updated })
    : t('quota.refreshingWithUpdate', { updated });
}
