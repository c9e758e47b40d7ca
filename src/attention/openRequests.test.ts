import { beforeEach, expect, test } from 'vitest';
import { ROOT, resetStores, storeSessions, THREADS, XENA } from '@/sync/personas/personas.fixture';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { testCard } from './cards.fixture';
import { useDecisionDockStore } from './decisionDockStore';
import { useOpenRequestStore } from './openRequests';

beforeEach(() => {
  resetStores();
  useWobbaStore.setState({ machineId: 'm', wobbas: [ROOT, XENA], threadsByWobba: THREADS });
});

const asking = { agentState: { requests: { p: { tool: 'Bash' } } } };
const onMachine = (machineId: string, more: object = {}) => ({
  metadata: { path: '/work', host: 'desk', machineId, ...more },
});
const ownerOf = (id: string) =>
  useOpenRequestStore.getState().threads.find(({ sessionId }) => sessionId === id)?.mainThreadId;

test.each([
  ['a listed thread', { id: 'xena-task' }, 'xena-main'],
  ['a thread that is not listed yet', { id: 'new', ownerSessionId: 'xena-old' }, 'xena-main'],
  ['a scheduled run', { id: 'run', ...onMachine('m', { wobbaId: 'xena' }) }, 'xena-main'],
  ['an earlier main conversation', { id: 'xena-old' }, 'xena-main'],
  ['a chat of nobody', { id: 'chat' }, 'root-main'],
  ['a chat on another machine', { id: 'chat', ...onMachine('other') }, undefined],
])('what %s asks waits in its persona', (_name, session, mainThreadId) => {
  storeSessions({ ...onMachine('m'), ...session, ...asking });
  expect(useOpenRequestStore.getState().requests).toMatchObject([
    { kind: 'permission', sessionId: session.id },
  ]);
  expect(ownerOf(session.id)).toBe(mainThreadId);
});

test('so does a card that names no persona', () => {
  storeSessions({ id: 'run', ...onMachine('m', { wobbaId: 'xena' }) });
  useDecisionDockStore.setState({ cards: [testCard({ sessionId: 'run' })] });
  expect(ownerOf('run')).toBe('xena-main');
});

test('nobody hears of a change that leaves the requests alone', () => {
  storeSessions({ id: 'xena-task', ...onMachine('m'), ...asking });
  const before = useOpenRequestStore.getState();
  storeSessions({ id: 'root-main', ...onMachine('m') });
  expect(useOpenRequestStore.getState()).toBe(before);
});
