import { beforeEach, expect, test, vi } from 'vitest';
import { rpcCall } from '@/rpc/client';
import { storage } from '@/sync/store/storage';
import { sync } from '@/sync/sync';
import { answerQuotedCard, retryCardReply } from './cardReplies';
import { replyAnswerFor } from './cardReplyPlan';
import { testCard } from './cards.fixture';
import { useDecisionDockStore } from './decisionDockStore';

vi.mock('@/rpc/client', async (original) => ({ ...(await original<object>()), rpcCall: vi.fn() }));
vi.mock('@/track/tracking', () => ({ trackStep: (_name: string, step: () => unknown) => step() }));

beforeEach(() => void vi.mocked(rpcCall).mockReset());

const reply = () => storage.getState().sessionSubmissions.get('s1')?.[0];

test('a typed refusal of a secret waits while declining fails, and goes out as a message once it succeeds', async () => {
  const sendMessage = vi.spyOn(sync, 'sendMessage').mockResolvedValueOnce({ accepted: false });
  const facts = [{ kind: 'secret', label: '', value: { sink: 'vault' } }];
  useDecisionDockStore.setState({ cards: [testCard({ kind: 'secret', facts })] });
  vi.mocked(rpcCall).mockRejectedValueOnce(new Error('offline')).mockResolvedValue({ success: true });
  expect(await answerQuotedCard('c1', ' no ', 's1')).toBe(true);
  expect(reply()).toMatchObject({ state: 'failed', failureReason: 'offline', payload: { text: 'no' } });

  expect(await retryCardReply('c1')).toBe(false);
  sendMessage.mockResolvedValue({ accepted: true });
  expect(await retryCardReply('c1')).toBe(true);
  const { payload } = reply() ?? {};
  expect(sendMessage).toHaveBeenLastCalledWith('s1', 'no', undefined, undefined, { localId: payload?.id });
  // It must not be declined twice.
  expect(rpcCall).toHaveBeenCalledTimes(2);
  expect(await retryCardReply('c1')).toBe(false);
});

test('an answer whose confirmation got lost has no failed bubble once the card shows it', async () => {
  const card = testCard({ kind: 'question' });
  useDecisionDockStore.setState({ cards: [card] });
  vi.mocked(rpcCall).mockRejectedValueOnce(new Error('offline'));
  expect(await answerQuotedCard('c1', 'not this year', 's1')).toBe(true);
  expect(reply()).toMatchObject({ state: 'failed' });
  const given = replyAnswerFor(card, 'not this year') ?? expect.fail('no answer');
  const answer = { ...given, answeredBy: 'user' };
  useDecisionDockStore.setState({ cards: [{ ...card, status: 'answered', answer }] });
  expect(reply()).toMatchObject({ state: 'forgotten' });
});

test('words for a card that was settled meanwhile are a message, and no answer', async () => {
  useDecisionDockStore.setState({ cards: [testCard({ kind: 'question', status: 'answered' })] });
  expect(await answerQuotedCard('c1', 'no', 's1')).toBe(false);
  expect(rpcCall).not.toHaveBeenCalled();
});
