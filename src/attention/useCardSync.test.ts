// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { publishAppEvent } from '@/sync/machines/appEvents';
import { storage } from '@/sync/store/storage';
import { drawHook } from '@/utils/drawHook.fixture';
import { useDecisionDockStore } from './decisionDockStore';
import { useCardMachineSync } from './useCardSync';

// Loads never finish, so the cards in the store can come only from the events below.
vi.mock('@/rpc/client', () => ({ rpcCall: () => new Promise(() => {}) }));

test('a card that the daemon beside the app announces belongs to this computer', () => {
  storage.setState({ localMachineId: 'here' });
  drawHook(() => useCardMachineSync('here'));
  // Without a `machineId` the event is put down to `localMachineId`, here `here`; the next one
  // names `m2` itself and keeps it.
  publishAppEvent('norvo:card-updated', { action: 'created', card: { id: 'own' } });
  publishAppEvent('norvo:card-updated', { action: 'created', card: { id: 'other' }, machineId: 'm2' });
  const { cards } = useDecisionDockStore.getState();
  expect(cards.map(({ sourceMachineId }) => sourceMachineId)).toEqual(['here', 'm2']);
});
