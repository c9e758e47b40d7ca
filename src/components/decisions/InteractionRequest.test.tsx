// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { testCard } from '@/attention/cards.fixture';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { rpcCall } from '@/rpc/client';
import { InteractionRequest } from './InteractionRequest';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0, bottom: 0 }) }));
vi.mock('expo-router', () => ({
  router: {},
  useIsFocused: () => true,
  useNavigation: () => ({}),
  useRoute: () => ({ key: 'card' }),
}));
vi.mock('@/hooks/useScreenActive', () => ({ useScreenActive: () => true }));
vi.mock('@/attention/useCardSync', () => ({ useCardMachineSync: () => true }));
vi.mock('@/rpc/client', () => ({ rpcCall: vi.fn() }));
vi.mock('@/track/tracking', () => ({ trackStep: (_name: string, step: () => unknown) => step() }));

const press = (id: string) =>
  act(async () => document.querySelector<HTMLElement>(`[data-testid="${id}"]`)?.click());

test('a shelved request that has expired is asked for again on its page, and answered there', async () => {
  const wire = { kind: 'confirm', sessionId: 's1', title: 'Unlock the door?', version: 1, createdAtMs: 1 };
  useDecisionDockStore.setState({ cards: [testCard({ ...wire, later: true, status: 'expired' })] });
  const onCompleted = vi.fn();
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => act(() => root.unmount()));
  const target = { machineId: 'm1', requestId: 'c1' };
  await act(async () => root.render(<InteractionRequest target={target} onCompleted={onCompleted} />));

  const replaced = { id: 'c1', ...wire, version: 2, status: 'invalidated' };
  vi.mocked(rpcCall).mockResolvedValueOnce({ card: replaced });
  await press('pending-card-c1');
  expect(onCompleted).not.toHaveBeenCalled();
  act(() => useDecisionDockStore.getState().putCards([testCard({ ...wire, id: 'c2', createdAtMs: 2 })]));
  vi.mocked(rpcCall).mockResolvedValueOnce({ ...wire, id: 'c2', version: 2, status: 'answered' });
  await press('decision-answer-confirm');
  expect(vi.mocked(rpcCall).mock.lastCall?.[1]).toMatchObject({ cardId: 'c2', choiceIds: ['confirm'] });
  expect(onCompleted).toHaveBeenCalledOnce();
});
