/** The machines that can be rented, and their regions. */
import { cents } from './balance';
import { Refusal } from './http';

export const REGIONS = [
  {
    regionId: 'ap-guangzhou',
    label: 'Guangzhou',
    tagline: 'Close to users in Asia',
    platforms: ['norvo.memory', 'agent-secrets'],
  },
  {
    regionId: 'eu-frankfurt',
    label: 'Frankfurt',
    tagline: 'Close to users in Europe',
    platforms: ['norvo.memory'],
  },
];

/**
 * Factors on the full price, not the part taken off: 0.95 means paying 95%. One month has no
 * entry, so `priceOf` handles it separately.
 */
const termDiscounts = { 3: 0.95, 6: 0.9, 12: 0.8 };
const SEED = {
  planId: 'seed',
  label: 'Seed',
  tagline: 'For a personal site',
  cpu: 1,
  memGiB: 2,
  diskGiB: 20,
  bandwidthMbps: 5,
  trafficGiB: 300,
  priceYuanPerMonth: 9,
  termDiscounts,
};
/**
 * The spread must come first, so that the fields after it replace those of the seed plan. Only the
 * term discounts are shared.
 */
const TREE = {
  ...SEED,
  planId: 'tree',
  label: 'Tree',
  tagline: 'For a site with an application behind it',
  cpu: 2,
  memGiB: 4,
  diskGiB: 60,
  bandwidthMbps: 20,
  trafficGiB: null,
  priceYuanPerMonth: 39,
};

export const PLANS = new Map([
  ['ap-guangzhou', [SEED, TREE]],
  ['eu-frankfurt', [{ ...TREE, priceYuanPerMonth: 45 }]],
]);

export const TERMS = [1, 3, 6, 12] as const;
export const YUAN_PER_GIB = 0.5;

/**
 * Looks within the region, since the same plan can differ there: a tree costs 39 yuan in Guangzhou
 * and 45 in Frankfurt.
 */
export function planOf(regionId: string, planId: string) {
  const plan = PLANS.get(regionId)?.find((other) => other.planId === planId);
  if (!plan) throw new Refusal(400, { error: 'This configuration is not on offer.', code: 'UnknownPlan' });
  return plan;
}

export function priceOf(
  { priceYuanPerMonth }: { priceYuanPerMonth: number },
  months: (typeof TERMS)[number],
): number {
  // A seed machine for three months costs 9 × 3 × 0.95 = 25.65 yuan.
  return cents(priceYuanPerMonth * months * (months === 1 ? 1 : termDiscounts[months]));
}
