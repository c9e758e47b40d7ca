// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { testCard } from '@/attention/cards.fixture';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { rpcCall } from '@/rpc/client';
import { firstScreenStands } from '@/utils/firstScreen';
import { noteTime } from '@/utils/otherClocks';
import { WobbaPendingEntry } from './WobbaPendingEntry';
import './WobbaPendingSheet';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0, bottom: 0 }) }));
// A sheet would go on leaving the screen while the next test opens its own.
vi.mock('@/platform/prefersReducedMotion', () => ({ prefersReducedMotion: () => true }));
vi.mock('expo-router', () => ({ router: {}, useIsFocused: () => true }));
vi.mock('@/hooks/useScreenActive', () => ({ useScreenActive: () => true }));
vi.mock('@/attention/useCardSync', () => ({ useCardMachineSync: () => true }));
vi.mock('@/rpc/client', () => ({ rpcCall: vi.fn() }));
vi.mock('@/track/tracking', () => ({ trackStep: (_name: string, step: () => unknown) => step() }));

const seen = (id: string) => document.querySelector<HTMLElement>(`[data-testid="${id}"]`);
const press = (id: string) => act(async () => seen(id)?.click());
const calls = () => vi.mocked(rpcCall).mock.calls.map(([method]) => method);

const wire = (more: object = {}) => ({
  kind: 'confirm',
  title: 'Unlock the door?',
  version: 1,
  ...more,
});

async function open(...cards: object[]) {
  useDecisionDockStore.setState({
    cards: cards.map((card) => testCard(wire(card))),
    errors: new Map([['m1', null]]),
  });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => act(() => root.unmount()));
  firstScreenStands();
  await act(async () => root.render(<WobbaPendingEntry sessionId="s1" machineId="m1" />));
  await act(() => vi.dynamicImportSettled());
  await press('pending-entry');
}

beforeEach(() => {
  vi.mocked(rpcCall).mockReset().mockRejectedValue(new Error('offline'));
});

test('a card is answered in the sheet, which stays when nothing is left in it', async () => {
  await open({});
  await press('pending-card-c1');
  vi.mocked(rpcCall).mockResolvedValue({ id: 'c1', ...wire({ version: 2, status: 'answered' }) });
  await press('decision-answer-confirm');
  expect(vi.mocked(rpcCall).mock.lastCall?.slice(0, 2)).toEqual([
    'card-answer',
    { cardId: 'c1', choiceIds: ['confirm'], note: null, actor: 'human' },
  ]);
  expect(seen('pending-cards')?.textContent).toBe('Nothing is waiting for you');
});

test.each([
  ['answered', 'This request was already handled'],
  ['expired', 'The time for this request is over'],
])('a card that has just been %s is not answered again', async (status, words) => {
  await open({});
  await press('pending-card-c1');
  vi.mocked(rpcCall).mockRejectedValueOnce(new Error('card is no longer pending'));
  vi.mocked(rpcCall).mockResolvedValueOnce({ id: 'c1', ...wire({ version: 2, status }) });
  await press('decision-answer-confirm');
  expect(calls()).toEqual(['card-get', 'card-answer', 'card-get']);
  expect(seen('pending-cards-error')?.textContent).toBe(words);
});

test('of an answer that may have arrived, nobody hears that it was not sent, nor anything once the card is settled', async () => {
  await open({});
  await press('pending-card-c1');
  vi.mocked(rpcCall).mockRejectedValueOnce(new Error('RPC request timed out after 30000ms'));
  await press('decision-answer-confirm');
  expect(seen('pending-cards-error')?.textContent).toContain("It's unclear whether your answer arrived");
  const settled = testCard(wire({ version: 2, status: 'answered' }));
  await act(async () => useDecisionDockStore.setState({ cards: [settled] }));
  expect(seen('pending-cards-error')).toBeNull();
});

test('a shelved card that has expired is raised anew, and one about to expire only says so', async () => {
  noteTime('m1', Date.now());
  const shelved = { later: true, blocking: true, deadlineMs: 1 };
  await open({ ...shelved, status: 'expired' }, { ...shelved, id: 'c2' });
  await press('pending-card-c2');
  expect(calls()).toEqual([]);
  expect(seen('pending-cards-notice')?.textContent).toMatch('The time for this request is over');
  vi.mocked(rpcCall).mockResolvedValue({
    card: { id: 'c1', ...wire({ version: 2, status: 'invalidated' }) },
  });
  await press('pending-card-c1');
  expect(calls()).toEqual(['card-refresh']);
  expect(seen('pending-card-c1')).toBeNull();
  expect(seen('pending-cards-notice')?.textContent).toMatch('The request starts anew');
});
