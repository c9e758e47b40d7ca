import { beforeEach, expect, test, vi } from 'vitest';
import { rpcCall } from '@/rpc/client';
import { fetchRetiredDecisionCards, fetchWobbaDecisionCards } from './cardOperations';
import { testCard } from './cards.fixture';
import { cardSupportOf, useDecisionDockStore } from './decisionDockStore';
import {
  answerCard,
  loadDecisionCards,
  reconcileCardById,
  syncMachineCards,
  validateRetainedCards,
} from './decisionLoads';

vi.mock('@/rpc/client', () => ({ rpcCall: vi.fn() }));
vi.mock('@/track/tracking', () => ({ trackStep: (_name: string, step: () => unknown) => step() }));

type Answer = (params: Record<string, unknown>) => unknown;

/** A machine that answers these methods, and knows no others. */
function machine(answers: Record<string, Answer>) {
  vi.mocked(rpcCall).mockImplementation(async (method, params) => {
    const answer = answers[method];
    if (!answer) throw new Error(`Unknown method: ${method}`);
    return answer(params);
  });
}

const dock = useDecisionDockStore.getState;
const NEVER = new AbortController().signal;
const capable = (...features: string[]) => ({ capability: 'yoq.cards.v1', features });
const noCards = { cards: [] };

beforeEach(() => {
  vi.mocked(rpcCall).mockReset();
  useDecisionDockStore.setState(useDecisionDockStore.getInitialState(), true);
});

test.each([
  ['without the protocol', {}, 'unsupported', 1],
  ['with hand-offs alone', { 'card-capabilities': () => capable('cards.handoff') }, 'unsupported', 3],
  ['with cards', { 'card-capabilities': () => capable('cards.later') }, 'supported', 3],
])('a machine %s is only asked for what it supports', async (_, answers, support, calls) => {
  machine({ ...answers, 'card-list': () => noCards });
  await syncMachineCards('m1', NEVER);
  expect(cardSupportOf(dock(), 'm1')).toBe(support);
  expect(dock().errors.get('m1')).toBeNull();
  expect(rpcCall).toHaveBeenCalledTimes(calls);
});

test('of two loads the one begun last counts, and what came meanwhile stays', async () => {
  const pages: ((page: unknown) => void)[] = [];
  vi.mocked(rpcCall).mockImplementation(() => new Promise((resolve) => pages.push(resolve)));
  const slow = loadDecisionCards('m1');
  const fast = loadDecisionCards('m1');
  dock().ingestEvent('created', { id: 'new' }, 'm1');
  const answer = (page: unknown) => {
    for (const resolve of pages.splice(-2)) resolve(page);
  };
  answer({ cards: [{ id: 'c1', version: 2 }] });
  await fast;
  answer({ cards: [{ id: 'old' }] });
  await slow;
  expect(dock().cards.map(({ id }) => id)).toEqual(['c1', 'new']);

  const cards = dock().cards;
  const again = loadDecisionCards('m1');
  answer({ cards: [{ id: 'c1', version: 2 }, { id: 'new' }] });
  await again;
  expect(dock().cards).toBe(cards);
});

test('a failed load keeps the cards, and its error until the next one succeeds', async () => {
  useDecisionDockStore.setState({ cards: [testCard()] });
  machine({ 'card-capabilities': () => capable('cards.later'), 'card-list': () => ({}) });
  await syncMachineCards('m1', NEVER);
  expect(dock().errors.get('m1')).toEqual(new Error('Invalid card-list response'));
  expect(dock().cards).toHaveLength(1);
  machine({ 'card-list': () => noCards });
  await loadDecisionCards('m1');
  expect(dock().errors.get('m1')).toBeNull();
  expect(dock().cards).toHaveLength(0);
});

test('pages are read to the end, which must come', async () => {
  const cursors: unknown[] = [];
  machine({
    'card-list': ({ cursor, laterOnly }) => {
      if (laterOnly) return { cards: ['late'] };
      cursors.push(cursor);
      return cursor ? { cards: ['b'] } : { cards: ['a'], hasMore: true, nextCursor: 'next' };
    },
  });
  expect(await fetchWobbaDecisionCards(null, 'local')).toEqual(['a', 'b', 'late']);
  expect(cursors).toEqual([null, 'next']);
  for (const nextCursor of ['', 'same']) {
    machine({ 'card-list': () => ({ cards: [], hasMore: true, nextCursor }) });
    await expect(fetchWobbaDecisionCards(null, 'local')).rejects.toThrow('pagination cursor');
  }
  const stopped = new AbortController();
  machine({ 'card-list': () => stopped.abort() });
  await expect(fetchWobbaDecisionCards(null, 'local', stopped.signal)).rejects.toThrow('cancelled');
});

test('settled cards are read as far as they can be', async () => {
  machine({
    'card-list': ({ status }) => {
      if (status === 'answered') return { cards: [status] };
      throw new Error(`no ${status}`);
    },
  });
  expect(await fetchRetiredDecisionCards('w', 'local')).toEqual(['answered']);
  machine({
    'card-list': ({ status }) => {
      throw new Error(`no ${status}`);
    },
  });
  await expect(fetchRetiredDecisionCards('w', 'local')).rejects.toThrow('no invalidated');
});

test('a card that its machine no longer knows is settled, with all that it said', async () => {
  const card = testCard({ version: 3, proposal: { suggestion: 'Do it', rationale: 'why' } });
  useDecisionDockStore.setState({ cards: [card] });
  machine({
    'card-get': () => {
      throw new Error('No handler registered: card-get not found');
    },
  });
  await reconcileCardById(card);
  expect(dock().cards).toEqual([card]);
  machine({ 'card-get': () => ({ success: false, error: 'card c1 not found' }) });
  await reconcileCardById(card);
  expect(dock().cards).toEqual([{ ...card, status: 'invalidated', version: 4 }]);
});

test('the cards of other machines are read anew, those that still wait', async () => {
  const elsewhere = { sourceMachineId: 'm2' };
  useDecisionDockStore.setState({
    cards: [
      testCard(),
      testCard({ ...elsewhere, id: 'c2' }),
      testCard({ ...elsewhere, id: 'c3', status: 'answered' }),
    ],
  });
  machine({ 'card-get': ({ cardId }) => ({ id: cardId, version: 2, status: 'withdrawn' }) });
  await validateRetainedCards('m1');
  expect(dock().cards.map(({ status }) => status)).toEqual(['pending', 'withdrawn', 'answered']);
  await validateRetainedCards(null);
  expect(dock().cards[0]?.status).toBe('withdrawn');
});

test('an answer to a card that was settled elsewhere fails once the store knows how', async () => {
  machine({
    'card-answer': () => ({ success: false, error: 'Card already answered' }),
    'card-get': () => ({ id: 'c1', version: 2, status: 'withdrawn' }),
  });
  const answer = { choiceIds: ['done'], note: null };
  await expect(answerCard(testCard({ kind: 'handoff' }), answer)).rejects.toThrow('already answered');
  expect(dock().cards[0]?.status).toBe('withdrawn');
});
