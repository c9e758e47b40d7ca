import { expect, test, vi } from 'vitest';
import { configureMobileCacheScope } from '../cache/cacheScope';
import { storage } from '../store/storage';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { openLoading } from './loading.fixture';

const idleTasks = vi.hoisted((): (() => void)[] => []);
vi.mock('@/utils/whenIdle', () => ({
  idleTask: (run: () => void) => idleTasks.push(run),
  whenIdle: (run: () => void) => idleTasks.push(run),
}));

async function becomeIdle() {
  for (const run of idleTasks.splice(0)) run();
  await settled();
}

/** The transcript of a running turn is loaded; nothing of it is on the device yet. */
async function loadRunningTurn(account: string) {
  configureMobileCacheScope('https://server', account);
  const { loading, say, work } = openLoading();
  say('hello');
  work('started', { type: 'task_started', id: 'turn' });
  const todos = [{ id: 'step', content: 'Tidy', status: 'pending' }];
  work('plan', { type: 'tool-call', id: 'plan', callId: 'p', name: 'TodoWrite', input: { todos } });
  work('planned', { type: 'tool-result', id: 'planned', callId: 'p', output: '' });
  await loading.loadVisibleSessionMessages('a');
  const artifact = { id: 'file', sessionId: 'a', canonicalPath: '/file', updatedAtMs: 1 };
  storage.getState().applySessionArtifacts('a', [artifact]);
}

/** The app has started again, and the machine does not answer yet. */
async function startAgain() {
  const { loading, hold, shown, texts } = openLoading();
  hold();
  void loading.loadVisibleSessionMessages('a');
  await settled();
  const { sessions, sessionArtifacts } = storage.getState();
  return {
    texts: texts(),
    plan: shown().reducerState.latestTodos?.todos.map(({ content }) => content),
    artifacts: sessionArtifacts.get('a')?.map(({ id }) => id),
    thinking: sessions.get('a')?.thinking,
  };
}

test('what was shown last is there at the next start, but not that the agent worked', async () => {
  await loadRunningTurn('one');
  await becomeIdle();
  expect(await startAgain()).toEqual({
    texts: ['hello', 'plan'],
    plan: ['Tidy'],
    artifacts: ['file'],
    thinking: false,
  });
});

test('messages that a rewind has removed are not shown at the next start', async () => {
  configureMobileCacheScope('https://server', 'rewinder');
  const { loading, say, transcript } = openLoading();
  for (const id of ['kept', 'removed']) say(id);
  await loading.loadLatestMessages('a');
  await becomeIdle();
  transcript.cutFrom('removed');
  say('new');
  await loading.loadLatestMessages('a');
  await becomeIdle();
  expect((await startAgain()).texts).toEqual(['kept', 'new']);
});

test('what another account has shown is not kept', async () => {
  await loadRunningTurn('two');
  configureMobileCacheScope('https://server', 'three');
  await becomeIdle();
  expect((await startAgain()).texts).toEqual([]);
  configureMobileCacheScope('https://server', 'two');
  expect((await startAgain()).texts).toEqual([]);
});
