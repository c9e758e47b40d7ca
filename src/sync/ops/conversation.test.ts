/** The operations that a conversation needs, answered by the local platform's machine. */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { UnansweredChange } from '@/utils/rpcError';
import { startTestMachine, type TestMachine } from '../../../local-platform/machine/testMachine';
import { apiSocket } from '../apiSocket';
import { fetchDaemonHello } from '../socket/daemonHello';
import { storage } from '../store/storage';
import { composeOutboxMessage } from '../submissions/outboxMessage';
import { useReactionStore } from '../transcript/reactions/reactionStore';
import {
  getSessionGoal,
  sessionAllow,
  sessionSetSandboxPolicy,
  sessionSwitch,
  setSessionGoal,
} from './interactions';
import {
  sessionQueueList,
  sessionQueueMessage,
  sessionQueueRemove,
  sessionQueueUpdate,
} from './messageQueue';
import {
  machineSetProjectPermissionMode,
  type RuntimeControlCapability,
  sessionApplyPermissionModeChange,
  sessionApplyRuntimeModelChange,
} from './runtimeControls';
import { machineReactToMessage, machineSetSessionName, machineSetSessionRead } from './sessionEdits';
import {
  sessionBash,
  sessionFileStat,
  sessionGetDirectoryTree,
  sessionListDirectory,
  sessionReadFile,
  sessionWriteFile,
} from './sessionFiles';
import { sessionArchive, sessionCompact, sessionDelete, sessionUnarchive } from './sessionLifecycle';
import {
  machineGetSession,
  machineGetSessionMessageText,
  machineListArchivedSessionsStrict,
  machineListSessionsOrThrow,
  machineProbeSession,
  machineRewindSession,
  machineSearchSessions,
} from './sessionLists';
import {
  machineConversationStartFresh,
  machineCreateForkThreadDetailed,
  machineCreateThread,
  machineSendThreadMessage,
  machineSpawnNewSession,
} from './sessionSpawn';
import { listAvailableVendors, probeVendorConnection } from './vendors';
import { machineWobbaList } from './wobbas';

let local: TestMachine;
let machineId: string;
let sessionId: string;
/** The operation whose next answer gets lost after it was run. */
let lost: string | null = null;

const session = () => storage.getState().sessions.get(sessionId);
const message = (id: string, text: string) =>
  composeOutboxMessage({ id, text, images: [], skills: [], goalMode: false, goalBudget: null });

beforeEach(async () => {
  local = await startTestMachine();
  machineId = local.machine.id;
  const call = async (id: string, method: string, params: object | undefined) => {
    const answer = await local.call(id, method, params);
    if (method !== lost) return answer;
    lost = null;
    throw new UnansweredChange('operation has timed out');
  };
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(call);
  vi.spyOn(apiSocket, 'sessionRPC').mockImplementation(call);
  await fetchDaemonHello(machineId);
  const thread = await machineCreateThread(machineId, { workdir: '~/garden-planner' });
  if (!thread) throw new Error('The machine made no thread');
  storage.getState().applySessions([thread]);
  sessionId = thread.id;
});
afterEach(() => local.end());

test('messages wait while the agent works, and can be withdrawn', async () => {
  expect(await sessionQueueMessage(sessionId, message('m1', 'hello'))).toEqual({
    messages: [],
    dispatched: true,
  });
  const waiting = { ...message('m2', 'and then?'), replyTo: { excerpt: 'hello' } };
  expect(await sessionQueueMessage(sessionId, waiting)).toEqual({ messages: [waiting], dispatched: false });
  expect(await sessionQueueList(sessionId)).toEqual([waiting]);
  const change = { id: 'm2', text: 'and now?' };
  expect(await sessionQueueUpdate(sessionId, change)).toEqual([{ ...waiting, ...change }]);
  expect(await sessionQueueRemove(sessionId, 'm2')).toEqual({ messages: [], removed: true });
  expect(await sessionQueueRemove(sessionId, 'm2', { dispatch: true })).toMatchObject({ removed: false });
  await local.idle(sessionId);
});

test('a command runs once it is allowed', async () => {
  await sessionQueueMessage(sessionId, message('m1', 'run echo one'));
  let requestId: string | undefined;
  await local.clock.until(() => {
    const update = local.sentEvents.findLast(
      ({ name, payload }) => name === 'update-state' && payload.sid === sessionId,
    );
    [requestId] = Object.keys(JSON.parse(String(update?.payload.agentState ?? '{}')).requests ?? {});
    return requestId !== undefined;
  });
  await sessionAllow(sessionId, requestId ?? '', undefined, ['Bash(echo one)'], 'approved_for_session');
  await local.idle(sessionId);
  expect((await local.items(sessionId)).find(({ type }) => type === 'tool-result')).toMatchObject({
    output: { stdout: 'one\n' },
  });
});

test('messages can be searched, read again, answered with an emoji, forked and rewound', async () => {
  await sessionQueueMessage(sessionId, message('m1', 'a purple cow'));
  await local.idle(sessionId);
  const found = await machineSearchSessions(machineId, { query: 'purple cow', limit: 50 });
  expect(found.results).toMatchObject([{ sessionId, hits: [{ messageId: 'm1', kind: 'user' }] }]);
  expect(await machineGetSessionMessageText(machineId, sessionId, 'm1')).toMatchObject({
    role: 'user',
    text: 'a purple cow',
  });

  expect(await machineReactToMessage(sessionId, 'm1', '🎉')).toBe(true);
  expect(useReactionStore.getState().bySession.get(sessionId)?.size).toBe(1);
  expect(await machineReactToMessage(sessionId, 'nothing', '🎉')).toBe(false);

  const fork = await machineCreateForkThreadDetailed(machineId, sessionId, {
    title: 'Cows',
    messageId: 'm1',
  });
  expect(fork.session?.metadata).toMatchObject({
    name: 'Cows',
    contextSnapshot: { inheritedVisibleLastMessageId: 'm1' },
  });
  expect(await local.rows(fork.session?.id ?? '')).toMatchObject([{ id: 'm1', text: 'a purple cow' }]);
  expect(await machineCreateForkThreadDetailed(machineId, sessionId, { messageId: 'nothing' })).toEqual({
    session: null,
    error: 'message not found',
  });

  expect(await machineRewindSession(machineId, sessionId, 'm1')).toBeGreaterThan(1);
  expect(await local.rows(sessionId)).toEqual([]);
  // As after another window's.
  expect(await machineRewindSession(machineId, sessionId, 'm1')).toBe(0);
});

test('the model, the permission mode, the sandbox and the goal are changed while the session runs', async () => {
  const [vendor] = await listAvailableVendors(machineId);
  if (!vendor) throw new Error('The machine has no vendor');
  const { model, permissionMode } = vendor.capabilities.runtimeControls;
  expect(
    await sessionApplyRuntimeModelChange(sessionId, machineId, 'stand-in-thinking', 'high', model, true),
  ).toEqual({ outcome: 'applied', message: 'Updated the session model.' });
  expect(await sessionApplyPermissionModeChange(sessionId, 'plan', permissionMode)).toMatchObject({
    outcome: 'applied',
  });
  await sessionSetSandboxPolicy(sessionId, 'unrestricted');
  const changed = {
    runtimeEffort: 'high',
    fastMode: true,
    permissionMode: 'plan',
    sandboxPolicy: 'unrestricted',
    metadata: { modelId: 'stand-in-thinking' },
  };
  expect(session()).toMatchObject(changed);
  expect(await local.session(sessionId)).toMatchObject(changed);

  expect(await probeVendorConnection(machineId, vendor.name)).toMatchObject({ state: 'connected' });
  await expect(probeVendorConnection(machineId, 'other')).rejects.toThrow('other is not installed');

  expect(await getSessionGoal(sessionId)).toBeNull();
  await expect(setSessionGoal(sessionId, { action: 'pause' })).rejects.toThrow('no goal');
});

test('a session can be started in a folder, renamed, read, archived, restored and deleted', async () => {
  const options = { machineId, directory: '~/orchard' };
  expect(await machineSpawnNewSession(options)).toMatchObject({ type: 'requestToApproveDirectoryCreation' });
  const spawned = await machineSpawnNewSession({
    ...options,
    approvedNewDirectoryCreation: true,
    initialGoal: { objective: 'Plant trees' },
  });
  sessionId = spawned.sessionId ?? '';
  expect(session()).toMatchObject({ active: true, metadata: { machineId, vendor: 'norvo' } });
  expect(await getSessionGoal(sessionId)).toMatchObject({ objective: 'Plant trees', status: 'active' });
  await local.idle(sessionId);

  expect(await machineSetSessionName(sessionId, ' Trees ')).toBe(true);
  expect(await machineSetSessionRead(sessionId, true)).toBe(true);
  expect(await machineGetSession(machineId, sessionId)).toMatchObject({
    unread: false,
    metadata: { name: 'Trees' },
  });

  const ids = (rows: readonly { id: string }[]) => rows.map(({ id }) => id);
  expect(await sessionArchive(sessionId)).toEqual({ success: true });
  expect(session()).toBeUndefined();
  expect(ids(await machineListSessionsOrThrow(machineId))).not.toContain(sessionId);
  expect(ids(await machineListArchivedSessionsStrict(machineId))).toContain(sessionId);
  expect(await sessionUnarchive(sessionId, machineId)).toEqual({ success: true });
  expect(ids(await machineListSessionsOrThrow(machineId))).toContain(sessionId);
  expect(await sessionDelete(sessionId, machineId)).toMatchObject({ success: true });
  expect(await machineProbeSession(machineId, sessionId)).toEqual({ kind: 'notFound', machineId });
  expect(await machineGetSession(machineId, sessionId)).toBeNull();
});

test('what was done counts as done, also if its answer gets lost', async () => {
  const losing = async <Answer>(method: string, change: () => Promise<Answer>) => {
    lost = method;
    const answer = await change();
    expect(lost, method).toBeNull();
    return answer;
  };
  const applied: RuntimeControlCapability = { outcome: 'applied', reason: null };
  const place = { machineId, directory: '~/garden-planner', initialGoal: { objective: 'Plant trees' } };
  storage.getState().applySessions(await machineListSessionsOrThrow(machineId));
  const { sessions: known } = storage.getState();
  const spawned = await losing('spawn-pellu-session', () => machineSpawnNewSession(place));
  const goalActions = [{ action: 'pause' }, { action: 'clear' }] as const;
  for (const action of goalActions) {
    await losing('set-goal', () => setSessionGoal(spawned.sessionId ?? '', action));
  }
  const thread = await losing('create-thread', () => machineCreateThread(machineId, { workdir: '~/pond' }));
  await sessionQueueMessage(sessionId, message('m1', 'a purple cow'));
  await local.idle(sessionId);
  const fork = await losing('create-fork-thread', () =>
    machineCreateForkThreadDetailed(machineId, sessionId, { title: 'Cows' }),
  );
  const made = [spawned.sessionId, thread?.id, fork.session?.id];
  const listed = (await machineListSessionsOrThrow(machineId)).filter(({ id }) => !known.has(id));
  expect(listed.map(({ id }) => id).sort()).toEqual(made.sort());

  await losing('set-model', () =>
    sessionApplyRuntimeModelChange(sessionId, machineId, 'stand-in-thinking', 'high', applied),
  );
  await losing('set-permission-mode', () => sessionApplyPermissionModeChange(sessionId, 'plan', applied));
  await losing('set-sandbox-policy', () => sessionSetSandboxPolicy(sessionId, 'unrestricted'));
  await losing('set-session-name', () => machineSetSessionName(sessionId, 'Cows'));
  const changed = {
    runtimeEffort: 'high',
    permissionMode: 'plan',
    sandboxPolicy: 'unrestricted',
    metadata: { modelId: 'stand-in-thinking', name: 'Cows' },
  };
  expect(session()).toMatchObject(changed);

  await losing('rewind-session', () => machineRewindSession(machineId, sessionId, 'm1'));
  expect(await losing('killSession', () => sessionArchive(sessionId))).toEqual({ success: true });
  expect(await losing('unarchive-session', () => sessionUnarchive(sessionId, machineId))).toEqual({
    success: true,
  });
  expect(await losing('delete-session', () => sessionDelete(sessionId, machineId))).toEqual({
    success: true,
  });

  const [persona] = await machineWobbaList(machineId);
  const mainThreadId = persona?.mainThreadId ?? '';
  await sessionQueueMessage(mainThreadId, message('m2', 'hello'));
  await local.idle(mainThreadId);
  const fresh = await losing('conversation-start-fresh', () =>
    machineConversationStartFresh(machineId, mainThreadId),
  );
  expect((await machineWobbaList(machineId))[0]?.mainThreadId).toBe(fresh.sessionId);
});

test('a machine delivers a message to a thread, and new threads get the permission mode of their project', async () => {
  expect(await machineSendThreadMessage(machineId, sessionId, 'a purple cow')).toMatchObject({
    success: true,
  });
  await local.idle(sessionId);
  expect((await local.rows(sessionId))[0]).toMatchObject({ text: 'a purple cow' });
  expect(await sessionSwitch(sessionId, 'local')).toMatchObject({ error: 'the session has no terminal' });

  const workdir = '~/meadow';
  expect(await machineSetProjectPermissionMode(machineId, workdir, 'plan')).toEqual({ success: true });
  expect(await machineCreateThread(machineId, { workdir })).toMatchObject({ permissionMode: 'plan' });
});

test('files are read, listed, written and compared in the folder of the session', async () => {
  const { content } = await sessionReadFile(sessionId, 'todo.md');
  expect(atob(content ?? '')).toContain('# To do');
  expect(await sessionReadFile(sessionId, 'todo.md', { maxBytes: 5 })).toMatchObject({ code: 'too_large' });
  expect((await sessionListDirectory(sessionId, '.')).entries.map(({ name }) => name)).toContain('todo.md');
  expect(await sessionFileStat(sessionId, 'gone.md')).toMatchObject({ success: false });
  expect(await sessionWriteFile(sessionId, 'beds/north.md', btoa('peas'))).toMatchObject({ success: true });
  expect(await sessionWriteFile(sessionId, 'beds/north.md', '', 'outdated')).toMatchObject({
    success: false,
  });
  expect(await sessionGetDirectoryTree(sessionId, 'beds', 1)).toMatchObject({
    tree: { children: [{ name: 'north.md' }] },
  });
  expect(await sessionBash(sessionId, { command: 'git status --porcelain=v2' })).toMatchObject({
    exitCode: 0,
  });
  expect(await sessionCompact(sessionId)).toMatchObject({ compacted: false, before: 0 });
});
