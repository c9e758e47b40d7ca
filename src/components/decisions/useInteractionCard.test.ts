// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { testCard } from '@/attention/cards.fixture';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { secretAttentionStore } from '@/attention/secretAttentionStore';
import { rpcCall } from '@/rpc/client';
import { announceMachineReturns } from '@/sync/machines/machineReturns';
import { drawHook } from '@/utils/drawHook.fixture';
import { openCardPage } from './openCardPage';
import { interactionStatus, useInteractionCard } from './useInteractionCard';

vi.mock('@/rpc/client', async (original) => ({ ...(await original<object>()), rpcCall: vi.fn() }));
vi.mock('@/track/tracking', () => ({ trackStep: (_name: string, step: () => unknown) => step() }));
vi.mock('@/attention/useCardSync', () => ({ useCardMachineSync: () => {} }));

const wire = (version: number, status = 'pending') => ({ id: 'c1', version, status, kind: 'confirm' });

beforeEach(() => {
  useDecisionDockStore.setState({ cards: [] });
  vi.mocked(rpcCall).mockReset();
});

test('a card that waits is read again when its machine is back, and only a newer answer replaces it', async () => {
  useDecisionDockStore.setState({ cards: [testCard(wire(5))] });
  const { now } = drawHook(() => useInteractionCard('m1', 'c1'));
  expect(rpcCall).not.toHaveBeenCalled();
  const comeBackWith = async (card: object) => {
    vi.mocked(rpcCall).mockResolvedValueOnce(card);
    await act(async () => announceMachineReturns(new Set(['m1']), []));
  };
  await comeBackWith(wire(4, 'withdrawn'));
  expect(now().card).toMatchObject({ version: 5, status: 'pending' });
  await comeBackWith(wire(6, 'answered'));
  expect(now().card).toMatchObject({ version: 6, status: 'answered' });
});

test('an answer that comes after the view has gone still reaches the list', async () => {
  let settle = (_card: object) => {};
  vi.mocked(rpcCall).mockReturnValueOnce(new Promise((resolve) => (settle = resolve)));
  const { now, unmount } = drawHook(() => useInteractionCard('m1', 'c1'));
  expect(interactionStatus(now().card, now().failed)).toBe('Loading…');
  unmount();
  await act(async () => settle(wire(1)));
  expect(useDecisionDockStore.getState().cards).toMatchObject([{ id: 'c1', sourceMachineId: 'm1' }]);
});

test('the page of a secret asks for the focus of its field first', () => {
  const fact = (sink: string) => [{ kind: 'secret', label: '', value: { sink } }];
  const seen: unknown[] = [];
  const push = (route: string) => seen.push([route, secretAttentionStore.getState().pendingFocus?.promptId]);
  openCardPage({ push }, testCard({ kind: 'confirm', sourceMachineId: null }));
  openCardPage({ push }, testCard({ kind: 'confirm' }));
  openCardPage({ push }, testCard({ kind: 'secret', correlationId: 'p1', facts: fact('file') }));
  openCardPage({ push }, testCard({ kind: 'secret', correlationId: 'p1', facts: fact('vault') }));
  const route = '/interact?machine=m1&request=c1';
  expect(seen).toEqual([
    [route, undefined],
    [route, 'p1'],
    [route, 'c1'],
  ]);
});
