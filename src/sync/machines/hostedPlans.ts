/** The configurations in which hosted machines are offered, and their prices. */
import { z } from 'zod';
import { t } from '@/text';
import { lenient, optionalText } from '@/utils/lenient';

/**
 * An unreadable id, CPU, memory or disk size rejects the plan; the other fields fall back.
 * Unreadable traffic becomes undefined, not null, so it isn't taken for unlimited.
 */
export const HostPlanSchema = z.object({
  planId: z.string(),
  label: optionalText,
  tagline: optionalText,
  cpu: z.number(),
  memGiB: z.number(),
  diskGiB: z.number(),
  bandwidthMbps: z.number().catch(0),
  /** Per month; null means unlimited. */
  trafficGiB: z.number().nullish().catch(undefined),
  priceYuanPerMonth: z.number().catch(0),
  /** The price factor for each number of months, such as 0.8 for a discount of 20 %. */
  termDiscounts: lenient(z.record(z.string(), z.number())),
});

export type HostPlan = z.infer<typeof HostPlanSchema>;

export function round2(amount: number): number {
  return Math.round(amount * 100) / 100;
}

export function formatPlanSpec({ cpu, memGiB, diskGiB }: HostPlan): string {
  return t('i18nOther.planSpec', { cpu, memory: memGiB, disk: diskGiB });
}

/**
 * An empty label counts as none, so no separator is left in front.
 */
export function formatPlanTitle(plan: HostPlan): string {
  const spec = formatPlanSpec(plan);
  return plan.label ? `${plan.label} · ${spec}` : spec;
}

export function formatTraffic(amount: number | null): string {
  return amount === null ? t('i18nOther.trafficUnlimited') : t('i18nOther.trafficMonthly', { amount });
}

/**
 * The table's keys are texts, so 12 finds "12". A missing table or term means the full price,
 * factor 1.
 */
export function planTermDiscount({ termDiscounts }: HostPlan, months: number): number {
  return termDiscounts?.[months] ?? 1;
}

export function listPriceYuan(plan: HostPlan, months: number): number {
  return round2(plan.priceYuanPerMonth * months);
}

/**
 * Rounds once, after all factors: 49.9 a month for 12 months at 0.8 gives 479.04, against a list
 * price of 598.8.
 */
export function totalPriceYuan(plan: HostPlan, months: number): number {
  return round2(plan.priceYuanPerMonth * months * planTermDiscount(plan, months));
}

/**
 * Subtracts the rounded prices, so that it matches the two amounts shown: 598.8 − 479.04 = 119.76.
 * The outer rounding removes floating-point remainders.
 */
export function savingYuan(plan: HostPlan, months: number): number {
  return round2(listPriceYuan(plan, months) - totalPriceYuan(plan, months));
}

/**
 * Rounding matters here: 1 − 0.8 is slightly below 0.2 in floating point.
 */
export function termDiscountPercentOff(plan: HostPlan, months: number): number {
  return Math.round((1 - planTermDiscount(plan, months)) * 100);
}
