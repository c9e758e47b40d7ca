/** Texts in a status row for the subscription or balance that pays for a model. */
import { QUOTA_ORANGE, quotaUsageColor } from '@/sync/models/quotaTexts';
import { primaryQuotaReading, type VendorQuota } from '@/sync/models/vendorQuota';
import { t } from '@/text';
import { formatMoment, isToday } from '@/text/formatMoment';
import { clockTime } from '@/utils/clockTime';

/** The status row shows the short name. Only some vendors have details to show when it is pressed. */
const VENDORS = new Map<string, { title: () => string; short: string; hasDetails?: boolean }>([
  ['claude', { title: () => t('quota.claudeSubscription'), short: 'Claude', hasDetails: true }],
  ['codex', { title: () => t('quota.codexSubscription'), short: 'Codex', hasDetails: true }],
  [
    'antigravity',
    { title: () => t('quota.antigravitySubscription'), short: 'Antigravity', hasDetails: true },
  ],
  ['glm', { title: () => t('quota.glmCodingPlan'), short: 'GLM' }],
  ['kimi', { title: () => t('quota.kimiCode'), short: 'Kimi' }],
  ['minimax', { title: () => t('quota.minimaxTokenPlan'), short: 'MiniMax' }],
]);

/** Returns null for a vendor without details. */
export function vendorDetailsTitle(vendor: string): string | null {
  const known = VENDORS.get(vendor);
  return known?.hasDetails ? known.title() : null;
}

/** The colour is left out if nothing needs attention. `quota` is null while it is loading. */
export function vendorQuotaTrigger(
  vendor: string,
  quota: VendorQuota | null,
  modelId: string | null,
): { text: string; color?: string } {
  const title = VENDORS.get(vendor)?.short ?? vendor;
  if (!quota) return { text: `• ${title}: …` };
  if (quota.error) return { text: t('quota.vendorUnavailable', { title }), color: QUOTA_ORANGE };
  const reading = primaryQuotaReading(quota, modelId);
  if (!reading) return { text: t('quota.vendorNoData', { title }) };
  const value = reading.remainingAmount ?? `${reading.remainingPercent}%`;
  const text = t('quota.vendorRemaining', { title, value });
  return quota.stale
    ? { text: text + t('quota.staleSuffix'), color: QUOTA_ORANGE }
    : { text, color: quotaUsageColor(reading.usedPercent) };
}

export function formatReset(resetsAt: number | undefined): string | null {
  return resetsAt ? t('quota.resetsAt', { time: momentText(resetsAt) }) : null;
}

/** For example "today 09:05" or "Jul 26, 09:05". */
export function momentText(epochSeconds: number): string {
  const at = epochSeconds * 1000;
  return isToday(at) ? t('quota.todayAt', { time: clockTime(new Date(at)) }) : formatMoment(at);
}
