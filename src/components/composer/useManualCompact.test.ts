import { expect, test } from 'vitest';
import { t } from '@/text';
import { type CompactResult, runManualCompact } from './useManualCompact';

test.each<[string, () => Promise<CompactResult>, string]>([
  [
    'done',
    async () => ({ compacted: true, before: 90, after: 12 }),
    t('i18nOther.compactResult', { before: 90, after: 12 }),
  ],
  ['refused', async () => ({ compacted: false, reason: 'The agent is working' }), 'The agent is working'],
  ['nothing to do', async () => ({ compacted: false, reason: '' }), t('i18nOther.compactNone')],
  ['failed', () => Promise.reject(new Error('offline')), t('i18nOther.compactFailed', { error: 'offline' })],
])('%s', async (_outcome, compact, expected) => {
  const seen: unknown[] = [];
  await runManualCompact(
    compact,
    (message) => seen.push(message),
    (busy) => seen.push(busy),
  );
  expect(seen).toEqual([true, t('i18nOther.compactProgress'), expected, false]);
});
