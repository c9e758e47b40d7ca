/** What is used up of a subscription with a vendor, as a machine reads it. */
import { z } from 'zod';
import { isJsonObject } from '@/utils/json';
import { lenient, listOf, optionalFlag, optionalNumber, optionalText } from '@/utils/lenient';
import type { MachineSnapshot } from '../store/types';

const WindowSchema = z.object({
  usedPercent: z.number(),
  /** Epoch seconds, as for buckets. */
  resetsAt: optionalNumber,
  /** Overrides the usual length of such a window. */
  windowDurationMins: optionalNumber,
  /** How much of what is used comes back at the reset: a rolling window gives back only a part. */
  restorePercent: optionalNumber,
  /** Set on extra usage beyond the plan: "allowed" where the vendor permits it. */
  status: optionalText,
});

/** The limit of a single model. */
const BucketSchema = z.object({
  modelId: z.string(),
  tokenType: optionalText,
  usedPercent: z.number(),
  /** The remainder in words, where the vendor counts something else than percent. */
  remainingAmount: optionalText,
  resetsAt: optionalNumber,
  restorePercent: optionalNumber,
});

const CreditsSchema = z.object({
  hasCredits: optionalFlag,
  unlimited: optionalFlag,
  balance: lenient(z.union([z.number(), z.string()])),
});

const VendorQuotaSchema = z.object({
  windows: lenient(z.record(z.string(), lenient(WindowSchema))),
  buckets: listOf(BucketSchema),
  /** Why the machine could not read it. */
  error: optionalText,
  /** The figures may be out of date: the machine reads them anew, or could not do so. */
  stale: optionalFlag,
  /** Epoch seconds. */
  updatedAt: optionalNumber,
  /** How often in a row the machine has failed to read them. */
  consecutiveFailures: optionalNumber,
  planType: optionalText,
  /** Bought in addition to the plan. */
  credits: lenient(CreditsSchema),
});

export type VendorQuota = z.infer<typeof VendorQuotaSchema>;
export type VendorQuotaWindow = z.infer<typeof WindowSchema>;
export type VendorQuotaBucket = z.infer<typeof BucketSchema>;
export type VendorQuotas = Readonly<Record<string, VendorQuota>>;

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

/** The usual lengths of the windows, in the order in which they are listed. */
export const QUOTA_WINDOW_MINUTES: ReadonlyMap<string, number> = new Map([
  ['fiveHour', 300],
  ['weekly', 10_080],
  ['weeklyOpus', 10_080],
  ['weeklySonnet', 10_080],
  ['weeklyOauthApps', 10_080],
  ['monthly', 43_200],
  ['mcpMonthly', 43_200],
  ['overage', 0],
]);
const WINDOW_ORDER = [...QUOTA_WINDOW_MINUTES.keys()];

/** By vendor. Empty when the machine's snapshot holds none. */
export function vendorQuotasOf(snapshot: MachineSnapshot | null): VendorQuotas {
  const quotas = isJsonObject(snapshot?.vendorQuota) ? snapshot.vendorQuota : {};
  return Object.fromEntries(
    Object.entries(quotas).flatMap(([vendor, quota]) => {
      const { data } = VendorQuotaSchema.safeParse(quota);
      return data ? [[vendor, data]] : [];
    }),
  );
}

/** Null when there is none for the vendor. */
export function quotaOfVendor(quotas: VendorQuotas, vendor: string): VendorQuota | null {
  return Object.hasOwn(quotas, vendor) ? (quotas[vendor] ?? null) : null;
}

export function vendorQuotaOf(snapshot: MachineSnapshot | null, vendor: string): VendorQuota | null {
  return quotaOfVendor(vendorQuotasOf(snapshot), vendor);
}

/** In the order in which they are listed; those without a usual place come last, as they were received. */
export function sortedQuotaWindows(windows: VendorQuota['windows']): [string, VendorQuotaWindow][] {
  return Object.entries(windows ?? {})
    .flatMap(([key, window]): [string, VendorQuotaWindow][] => (window ? [[key, window]] : []))
    .sort(([a], [b]) => rankOf(a) - rankOf(b));
}

export function primaryQuotaReading(quota: VendorQuota | null, modelId?: string | null): QuotaReading | null {
  if (!quota || quota.error) return null;
  const [key, window] = primaryQuotaWindow(quota.windows) ?? [];
  if (key !== undefined && window) return reading(key, 'window', window);
  const bucket = primaryQuotaBucket(quota.buckets, modelId);
  return bucket ? reading(bucket.modelId, 'bucket', bucket) : null;
}

export function quotaRemainingPercent(usedPercent: number): number {
  return Math.min(100, Math.max(0, Math.round(100 - usedPercent)));
}

/** The weekly window says most; without it, the longest one. */
function primaryQuotaWindow(windows: VendorQuota['windows']): [string, VendorQuotaWindow] | undefined {
  const sorted = sortedQuotaWindows(windows);
  const length = ([key, { windowDurationMins = 0 }]: [string, VendorQuotaWindow]) =>
    windowDurationMins > 0 ? windowDurationMins : (QUOTA_WINDOW_MINUTES.get(key) ?? 0);
  return sorted.find(([key]) => key === 'weekly') ?? sorted.sort((a, b) => length(b) - length(a))[0];
}

function primaryQuotaBucket(
  buckets: readonly VendorQuotaBucket[],
  modelId: string | null | undefined,
): VendorQuotaBucket | undefined {
  const wanted = modelId
    ?.trim()
    .replace(/^sub-[^:]*:/, '')
    .toLowerCase();
  return (
    buckets.find((bucket) => bucket.modelId.toLowerCase() === wanted) ??
    [...buckets].sort((a, b) => b.usedPercent - a.usedPercent)[0]
  );
}

function rankOf(key: string): number {
  return QUOTA_WINDOW_MINUTES.has(key) ? WINDOW_ORDER.indexOf(key) : WINDOW_ORDER.length;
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
    remainingPercent: quotaRemainingPercent(usedPercent),
    remainingAmount: remainingAmount ?? null,
    resetsAt: resetsAt ?? null,
  };
}
