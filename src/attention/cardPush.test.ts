import { beforeEach, expect, test, vi } from 'vitest';
import { rpcCall } from '@/rpc/client';
import { resolveCardPush } from './cardPush';
import { testCard } from './cards.fixture';
import { useDecisionDockStore } from './decisionDockStore';

vi.mock('@/rpc/client', () => ({ rpcCall: vi.fn() }));
vi.mock('@/track/tracking', () => ({ trackStep: (_name: string, step: () => unknown) => step() }));

const resolve = (payload: unknown) => resolveCardPush(payload, ['m1'], { retryDelaysMs: [0, 0] });

/** A machine whose list is empty, and that gives these answers to requests for the single card. */
function machineAnswers(...cards: unknown[]) {
  vi.mocked(rpcCall).mockImplementation(async (method) =>
    method === 'card-list' ? { cards: [] } : (cards.shift() ?? { success: false, error: 'not found' }),
  );
}

beforeEach(() => {
  vi.mocked(rpcCall).mockReset();
  useDecisionDockStore.setState(useDecisionDockStore.getInitialState());
});

test("another account's machine is never asked", async () => {
  await expect(resolve({ cardId: 'c1', machineId: 'm2' })).rejects.toThrow('another account');
  expect(await resolve({ cardId: 'rp_1', machineId: 'm2' })).toEqual({ kind: 'report', machineId: null });
  expect(rpcCall).not.toHaveBeenCalled();
});

test('a card that arrives after its notification is found by the next lookup', async () => {
  machineAnswers(null, { id: 'c1', status: 'answered', sessionId: 's1', wobbaId: 'main' });
  expect(await resolve({ cardId: 'c1' })).toMatchObject({
    kind: 'settled',
    sessionId: 'main',
    machineId: 'm1',
  });
});

test('a card that never arrives fails with an explanation, also where another account left one of its id', async () => {
  machineAnswers();
  useDecisionDockStore.setState({ cards: [testCard({ sourceMachineId: 'm2' })] });
  await expect(resolve({ cardId: 'c1' })).rejects.toThrow('not reached this device');
});
