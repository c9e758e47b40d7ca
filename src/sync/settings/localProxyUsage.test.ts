import { expect, test } from 'vitest';
import { localProxyUsageParse, upsertLocalProxyUsageRecord } from './localProxyUsage';

const RECORD = {
  key: 'k',
  sessionId: 's',
  timestamp: 1,
  totalTokens: 3,
  inputTokens: 2,
  outputTokens: 1,
  cacheCreationTokens: 0,
  cacheReadTokens: 0,
  totalCostYuan: 0.3,
  inputCostYuan: 0.2,
  outputCostYuan: 0.1,
};

test('a later event replaces the record of its key; one bad record gives up the stored map', () => {
  const other = { ...RECORD, key: 'other' };
  const first = upsertLocalProxyUsageRecord({ records: { other } }, RECORD);
  const usage = upsertLocalProxyUsageRecord(first, { ...RECORD, totalTokens: 9 });
  expect(usage).toEqual({ records: { other, k: { ...RECORD, totalTokens: 9 } } });
  expect(localProxyUsageParse(usage)).toEqual(usage);

  const { outputCostYuan: _, ...incomplete } = RECORD;
  expect(localProxyUsageParse({ records: { other, k: incomplete } })).toEqual({ records: {} });
});
