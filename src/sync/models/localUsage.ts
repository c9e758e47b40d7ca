/** The tokens that the agents of one machine used in a period, as its own log of model calls counts them. */

import { z } from 'zod';
import { formatNumber } from '@/text/formatNumber';
import { listOf, numberOrNull, optionalNumber } from '@/utils/lenient';

export type UsagePeriod = 'today' | '7days' | '30days';

const count = z.number().catch(0);
const text = z.string().catch('');

const CountersSchema = z.object({
  /** Input that came from no prompt cache. */
  input: count,
  output: count,
  /** Input that came from a prompt cache. */
  cacheRead: count,
  /** Input that was written into a prompt cache. */
  cacheCreation: count,
});

const ModelRowSchema = CountersSchema.extend({
  model: text,
  /** Null where the machine didn't count them. */
  calls: numberOrNull,
});

export const LocalUsageSchema = z.object({
  totalInput: count,
  totalOutput: count,
  totalCacheRead: count,
  totalCacheCreation: count,
  totalCalls: optionalNumber,
  byModel: listOf(ModelRowSchema),
  byCategory: listOf(CountersSchema.extend({ billing: text, requestPath: text, calls: count })),
  byProfile: listOf(
    z.object({
      profileId: z.string(),
      profileName: text,
      models: listOf(CountersSchema.extend({ model: text })),
    }),
  ),
  bySession: listOf(
    CountersSchema.extend({ sessionId: z.string(), models: listOf(z.string()), calls: count }),
  ),
  /** The days that the machine remembers, whatever the period. */
  byDay: listOf(CountersSchema.extend({ date: z.string().regex(/^\d{4}-\d{2}-\d{2}$/) })),
});

export type UsageCounters = z.infer<typeof CountersSchema>;
export type LocalUsageRecord = z.infer<typeof LocalUsageSchema>;
export type ModelUsage = z.infer<typeof ModelRowSchema>;

/** The prices of a token that is written into a cache or read from it, relative to one of plain input. */
const CACHE_WRITE_PRICE = 1.25;
const CACHE_READ_PRICE = 0.1;

/** Everything that the models read. */
export function contextTokens({ input, cacheRead, cacheCreation }: UsageCounters): number {
  return input + cacheRead + cacheCreation;
}

export function totalTokens(counters: UsageCounters): number {
  return contextTokens(counters) + counters.output;
}

export function periodCounters(record: LocalUsageRecord): UsageCounters {
  return {
    input: record.totalInput,
    output: record.totalOutput,
    cacheRead: record.totalCacheRead,
    cacheCreation: record.totalCacheCreation,
  };
}

export function sumCounters(rows: readonly UsageCounters[]): UsageCounters {
  const sum = { input: 0, output: 0, cacheRead: 0, cacheCreation: 0 };
  for (const row of rows) {
    sum.input += row.input;
    sum.output += row.output;
    sum.cacheRead += row.cacheRead;
    sum.cacheCreation += row.cacheCreation;
  }
  return sum;
}

/** How much of the input came from a cache. Null where nothing was read. */
export function cacheHitPercent(counters: UsageCounters): number | null {
  return percentOf(counters.cacheRead, contextTokens(counters));
}

/** The share of the input's cost that was paid for input from no cache, estimated by the usual prices. */
export function missCostPercent({ input, cacheRead, cacheCreation }: UsageCounters): number | null {
  const missed = input + CACHE_WRITE_PRICE * cacheCreation;
  return percentOf(missed, missed + CACHE_READ_PRICE * cacheRead);
}

function percentOf(part: number, whole: number): number | null {
  return whole > 0 ? Math.round((part / whole) * 1000) / 10 : null;
}

export function formatUsageTokens(tokens: number): string {
  if (tokens >= 1_000_000) return `${formatNumber(tokens / 1_000_000, 2)}M`;
  if (tokens >= 1000) return `${formatNumber(tokens / 1000, 1)}K`;
  return formatNumber(tokens);
}

/** In the machine's order. From one that doesn't count by model: summed up over the profiles, the largest first. */
export function modelTotals({ byModel, byProfile }: LocalUsageRecord): readonly ModelUsage[] {
  if (byModel.length > 0) return byModel;
  const rows = new Map<string, ModelUsage>();
  for (const row of byProfile.flatMap(({ models }) => models)) {
    const known = rows.get(row.model);
    rows.set(row.model, { ...sumCounters(known ? [known, row] : [row]), model: row.model, calls: null });
  }
  return [...rows.values()].sort((a, b) => totalTokens(b) - totalTokens(a));
}
