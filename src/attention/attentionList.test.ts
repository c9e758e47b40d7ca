import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { rpcCall } from '@/rpc/client';
import {
  AttentionUpgradeRequiredError,
  answerAttentionCard,
  fetchAttentionCards,
  snoozeAttentionCard,
} from './attentionList';

vi.mock('@/rpc/client', () => ({ rpcCall: vi.fn() }));
vi.mock('@/track/tracking', () => ({ trackStep: (_name: string, step: () => unknown) => step() }));

beforeEach(() => void vi.mocked(rpcCall).mockReset());
afterEach(() => void vi.useRealTimers());

const CAPABLE = { capability: 'yoq.cards.v1', methods: ['card-list'] };

test('lists the pending cards of a machine that can', async () => {
  vi.mocked(rpcCall)
    .mockResolvedValueOnce({ success: true, data: CAPABLE })
    .mockResolvedValueOnce({ cards: ['a'] });
  expect(await fetchAttentionCards()).toEqual({ cards: ['a'], unreachableMachines: [], degraded: false });
  vi.mocked(rpcCall).mockResolvedValueOnce(CAPABLE).mockResolvedValueOnce(null);
  expect(await fetchAttentionCards()).toEqual({ cards: [], unreachableMachines: [] });
  vi.mocked(rpcCall).mockResolvedValueOnce(CAPABLE).mockResolvedValueOnce({});
  await expect(fetchAttentionCards()).rejects.toThrow('Invalid card-list response');
});

test.each([
  ['nothing', null],
  ['another protocol', { ...CAPABLE, capability: 'yoq.cards.v2' }],
  ['no method for lists', { ...CAPABLE, methods: ['card-get'] }],
])('a machine that offers %s needs an upgrade', async (_, answer) => {
  vi.mocked(rpcCall).mockResolvedValueOnce(answer);
  await expect(fetchAttentionCards()).rejects.toThrow(AttentionUpgradeRequiredError);
});

test('a machine without the method needs an upgrade, one that is away does not', async () => {
  vi.mocked(rpcCall).mockRejectedValueOnce(new Error('Unknown method: card-capabilities'));
  await expect(fetchAttentionCards()).rejects.toMatchObject({ code: 'attention-upgrade-required' });
  vi.mocked(rpcCall).mockRejectedValueOnce(new Error('RPC call timed out: card-capabilities'));
  await expect(fetchAttentionCards()).rejects.toThrow('timed out');
});

test('answers with one option or none, and snoozes for an hour', async () => {
  vi.useFakeTimers({ now: 1000 });
  const card = { id: 'c', status: 'answered' };
  vi.mocked(rpcCall).mockResolvedValue(card);
  expect(await answerAttentionCard({ cardId: 'c', optionId: 'yes' })).toEqual({ answered: true, card });
  await answerAttentionCard({ cardId: 'c', annotation: 'Later' }, { machineId: 'm' });
  expect(await snoozeAttentionCard({ cardId: 'c' })).toEqual({ snoozed: true });
  expect(vi.mocked(rpcCall).mock.calls).toEqual([
    ['card-answer', { cardId: 'c', choiceIds: ['yes'], note: null, actor: 'human' }, 'local'],
    ['card-answer', { cardId: 'c', choiceIds: [], note: 'Later', actor: 'human' }, { machineId: 'm' }],
    ['card-snooze', { cardId: 'c', untilMs: 3_601_000, actor: 'human' }, 'local'],
  ]);
});
