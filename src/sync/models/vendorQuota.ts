/** What is left of a subscription with a vendor, as a machine reads it. Vendors tell what is used up, people want to know what is left. */
import { z } from 'zod';
import { t } from '@/text';
import { isJsonObject } from '@/utils/json';
import { lenient, listOf, optionalFlag, optionalNumber, optionalText } from '@/utils/lenient';

const MINUTE_MS = 60_000;

const WindowSchema = z.object({
  usedPercent: z.number(),
  /** Epoch seconds, as for buckets. */
  resetsAt: optionalNumber,
  /** Overrides the usual length of such a window. */
  windowDurationMins: optionalNumber,
});

/** The limit of a single model. */
const BucketSchema = z.object({
  modelId: z.string(),
  usedPercent: z.number(),
  /** In words, where the vendor counts something else than percent. */
  remainingAmount: optionalText,
  resetsAt: optionalNumber,
});

const VendorQuotaSchema = z.object({
  windows: lenient(z.record(z.string(), lenient(WindowSchema))),
  buckets: listOf(BucketSchema),
  /** Why the machine could not read it. */
  error: optionalText,
  /** The figures may be out of date. */
  stale: optionalFlag,
});

export type VendorQuota = z.infer<typeof VendorQuotaSchema>;
type QuotaWindow = z.infer<typeof WindowSchema>;

/** The one figure that stands for a whole quota. */
export type QuotaReading = {
  /** The window's name, or the bucket's model. */
  key: string;
  kind: 'window' | 'bucket';
  usedPercent: number;
  /** A whole number from 0 to 100. */
  remainingPercent: number;
  remainingAmount: string | null;
  resetsAt: number | null;
};

/** In the order in which windows are listed. */
const WINDOWS = new Map<string, { minutes: number; label: () => string }>([
  ['fiveHour', { minutes: 300, label: () => t('quota.fiveHour') }],
  ['weekly', { minutes: 10_080, label: () => t('quota.weekly') }],
  ['weeklyOpus', { minutes: 10_080, label: () => t('quota.weeklyOpus') }],
  ['weeklySonnet', { minutes: 10_080, label: () => t('quota.weeklySonnet') }],
  ['weeklyOauthApps', { minutes: 10_080, label: () => t('quota.weeklyOauthApps') }],
  ['monthly', { minutes: 43_200, label: () => t('quota.monthly') }],
  ['mcpMonthly', { minutes: 43_200, label: () => t('quota.mcpMonthly') }],
  ['overage', { minutes: 0, label: () => t('quota.overage') }],
]);
const WINDOW_ORDER = [...WINDOWS.keys()];

/** Null when the machine's snapshot holds none for the vendor. */
export function vendorQuotaOf(
  snapshot: Readonly<Record<string, unknown>> | null,
  vendor: string,
): VendorQuota | null {
  const quotas = snapshot?.vendorQuota;
  if (!isJsonObject(quotas) || !Object.hasOwn(quotas, vendor)) return null;
  return VendorQuotaSchema.safeParse(quotas[vendor]).data ?? null;
}

export function quotaWindowLabel(key: string): string {
  return WINDOWS.get(key)?.label() ?? key;
}

export function primaryQuotaReading(quota: VendorQuota | null, modelId?: string | null): QuotaReading | null {
  if (!quota || quota.error) return null;
  const [key, window] = primaryWindow(quota.windows ?? {}) ?? [];
  if (key !== undefined && window) return reading(key, 'window', window);
  const bucket = primaryBucket(quota.buckets, modelId);
  return bucket ? reading(bucket.modelId, 'bucket', bucket) : null;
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

/** The weekly window says most; without it, the longest one. */
function primaryWindow(
  windows: Readonly<Record<string, QuotaWindow | undefined>>,
): [string, QuotaWindow] | undefined {
  const known = Object.entries(windows).flatMap(([key, window]): [string, QuotaWindow][] =>
    window ? [[key, window]] : [],
  );
  const rank = (key: string) => (WINDOWS.has(key) ? WINDOW_ORDER.indexOf(key) : WINDOW_ORDER.length);
  const length = ([key, { windowDurationMins = 0 }]: [string, QuotaWindow]) =>
    windowDurationMins > 0 ? windowDurationMins : (WINDOWS.get(key)?.minutes ?? 0);
  return (
    known.find(([key]) => key === 'weekly') ??
    known.sort((a, b) => length(b) - length(a) || rank(a[0]) - rank(b[0]))[0]
  );
}

function primaryBucket(buckets: VendorQuota['buckets'], modelId: string | null | undefined) {
  const wanted = modelId
    ?.trim()
    .replace(/^sub-[^:]*:/, '')
    .toLowerCase();
  return (
    buckets.find((bucket) => bucket.modelId.toLowerCase() === wanted) ??
    [...buckets].sort((a, b) => b.usedPercent - a.usedPercent)[0]
  );
}

function reading(
  key: string,
  kind: QuotaReading['kind'],
  {
    usedPercent,
    remainingAmount,
    resetsAt,
  }: { usedPercent: number; remainingAmount?: string; resetsAt?: number },
): QuotaReading {
  return {
    key,
    kind,
    usedPercent,
    remainingPercent: Math.min(100, Math.max(0, Math.round(100 - usedPercent))),
    remainingAmount: remainingAmount ?? null,
    resetsAt: resetsAt ?? null,
  };
}
