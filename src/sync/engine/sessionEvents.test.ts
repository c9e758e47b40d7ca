import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installDaemonTransportHost } from '../daemonTransport';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { addLiveSubscriber, removeLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { liveEngine } from './liveEngine.fixture';

const shell = vi.hoisted(() => ({ isTauri: false }));

vi.mock('@/utils/tauri', async (original) => ({
  ...(await original<typeof import('@/utils/tauri')>()),
  isTauri: () => shell.isTauri,
}));

let engine: ReturnType<typeof liveEngine>;

beforeEach(() => {
  engine = liveEngine();
  const agentState = { controlledByUser: true };
  engine.addSessions([sessionRow({ agentState, agentStateVersion: 4, contextTokens: 10 })]);
  addLiveSubscriber('a');
});

afterEach(() => {
  removeLiveSubscriber('a');
  shell.isTauri = false;
});

const session = () => storage.getState().sessions.get('a');
const message = { id: 'm1', createdAt: 5, role: 'assistant', text: 'Hello' };
const piece = (text: string) =>
  JSON.stringify({
    role: 'agent',
    content: { type: 'acp', provider: 'norvo', data: { type: 'text-delta', text } },
  });

test.each<[string, string, object, string[]]>([
  ['a message', 'message-appended', { message }, ['upsertSessionMessages m1']],
  ['a message in no known form', 'message-appended', { message: { id: 'm1' } }, ['reloadSessionMessages a']],
  ['a piece of a reply', 'message-appended', { message: piece('Hel'), transient: true }, []],
  ['a piece that is no text', 'message-appended', { message, transient: true }, []],
  ['requests', 'update-state', { agentState: '{}', expectedVersion: 5 }, ['applySessions a']],
  ['requests that can’t be read', 'update-state', { agentState: '{' }, []],
  ['metadata', 'update-metadata', { metadata: '{"path":"/"}' }, ['applySessions a']],
  ['metadata that can’t be read', 'update-metadata', { metadata: '{' }, ['sessionsSync']],
  ['metadata that are no text', 'update-metadata', { metadata: {} }, []],
  ['a new context size', 'session-alive', { contextTokens: 11 }, ['applySessions a']],
  ['the context size once more', 'session-alive', { contextTokens: 10, compressionThreshold: '9' }, []],
])('%s', async (_name, event, payload, calls) => {
  await engine.push(event, { sid: 'a', ...payload });
  expect(engine.takeCalls()).toEqual(calls);
});

test('the events change their session', async () => {
  await engine.push('message-appended', { sid: 'a', message: piece('Hel'), transient: true });
  expect(storage.getState().sessionLiveStream.get('a')?.text).toBe('Hel');

  await engine.push('update-state', { sid: 'a', agentState: null });
  expect(session()).toMatchObject({ agentState: null, agentStateVersion: 4 });
  // Of a newer daemon's metadata, only the unreadable field is left out.
  const metadata = { path: '/work', host: 'desk', machineId: 'm', name: 'New name', tools: 'all' };
  await engine.push('update-metadata', { sid: 'a', metadata: JSON.stringify(metadata), expectedVersion: 6 });
  const { tools: _unreadable, ...readable } = metadata;
  expect(session()).toMatchObject({ metadata: readable, metadataVersion: 6 });
  // An outdated update that arrives late.
  await engine.push('update-metadata', { sid: 'a', metadata: '{"path":"/old"}', expectedVersion: 5 });
  expect(session()).toMatchObject({ metadata: readable, metadataVersion: 6 });
});

test.each([
  [1, []],
  [2, ['upsertSessionMessages m1']],
  [undefined, ['upsertSessionMessages m1']],
])('after a rewind to epoch 2, a message of epoch %s', async (ledgerEpoch, calls) => {
  storage.getState().updateMessagesPagination('a', { ledgerEpoch: 2 });
  await engine.push('message-appended', { sid: 'a', message: { ...message, ledgerEpoch } });
  expect(engine.takeCalls()).toEqual(calls);
});

test('a request in a form of a newer daemon hides no other', async () => {
  const agentState = JSON.stringify({
    requests: { open: { tool: 'Bash', createdAt: 'today' }, nameless: {} },
    completedRequests: { expired: { status: 'expired' }, done: { status: 'approved', decision: 'for ever' } },
  });
  await engine.push('update-state', { sid: 'a', agentState, expectedVersion: 5 });
  expect(session()?.agentState).toEqual({
    requests: { open: { tool: 'Bash' } },
    completedRequests: { done: { status: 'approved' } },
  });
});

test('a session that nobody knows is looked for, and a transcript that nobody looks at is left alone', async () => {
  await engine.push('update-state', { sid: 'b', agentState: null });
  await engine.push('update-metadata', { sid: 'b', metadata: '{}' });
  expect(engine.takeCalls()).toEqual(['sessionsSync', 'sessionsSync']);
  removeLiveSubscriber('a');
  await engine.push('message-appended', { sid: 'a', message });
  expect(engine.takeCalls()).toEqual([]);
});

test.each<[string, string, () => void, string[]]>([
  ['another machine’s session', 'other', () => {}, ['upsertSessionMessages m1']],
  ['this computer’s session', 'm', () => {}, []],
  ['an account that has signed out meanwhile', 'other', () => engine.signInAsAnother(), []],
])('in the desktop host, a message of %s', async (_name, localMachineId, meanwhile, calls) => {
  shell.isTauri = true;
  const lookups = requestsByHand<[waitMs: number], string | null>();
  installDaemonTransportHost({
    hasLocalDaemon: () => true,
    localMachineId: lookups.ask,
    sessionMachineId: () => null,
    probeLocalSession: async () => 'unknown',
  });
  await engine.push('message-appended', { sid: 'a', message });
  meanwhile();
  lookups.next().answer(localMachineId);
  await settled();
  expect(engine.takeCalls()).toEqual(calls);
});
