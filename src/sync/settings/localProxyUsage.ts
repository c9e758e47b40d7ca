/** Tokens and costs of the model calls made through the local model proxy, one record for each usage key. */
import { z } from 'zod';
import { deepFreeze } from './records';

export const LocalProxyUsageRecordSchema = z.object({
  key: z.string(),
  sessionId: z.string(),
  timestamp: z.number(),
  totalTokens: z.number(),
  inputTokens: z.number(),
  outputTokens: z.number(),
  cacheCreationTokens: z.number(),
  cacheReadTokens: z.number(),
  totalCostYuan: z.number(),
  inputCostYuan: z.number(),
  outputCostYuan: z.number(),
});

export const LocalProxyUsageSchema = z.object({
  records: z.record(z.string(), LocalProxyUsageRecordSchema),
});

export type LocalProxyUsageRecord = z.infer<typeof LocalProxyUsageRecordSchema>;
export type LocalProxyUsage = z.infer<typeof LocalProxyUsageSchema>;

export const localProxyUsageDefaults: Readonly<LocalProxyUsage> = deepFreeze({ records: {} });

export function localProxyUsageParse(input: unknown): LocalProxyUsage {
  return LocalProxyUsageSchema.safeParse(input).data ?? { records: {} };
}

export function upsertLocalProxyUsageRecord(
  usage: LocalProxyUsage,
  record: LocalProxyUsageRecord,
): LocalProxyUsage {
  return { records: { ...usage.records, [record.key]: record } };
}
