/** The operations that a conversation needs, answered by the local platform's machine. */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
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

/**
 * Set anew before each test. `session` and the tests read these variables when they run, so a test
 * may point `sessionId` at another session.
 */
let local: TestMachine;
let machineId: string;
let sessionId: string;

/**
 * Reads the store at each call, so that an assertion sees what the operation before it has left
 * there.
 */
const session = () => storage.getState().sessions.get(sessionId);
const message = (id: string, text: string) =>
  composeOutboxMessage({ id, text, images: [], skills: [], goalMode: false, goalBudget: null });

beforeEach(async () => {
  local = await startTestMachine();
  machineId = local.machine.id;
  // Both routes lead to the same local machine, so operations addressed to a machine and those
  // addressed to a session see the same data. The spies must be in place before the first call
  // below.
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(local.call);
  vi.spyOn(apiSocket, 'sessionRPC').mockImplementation(local.call);
  await fetchDaemonHello(machineId);
  const thread = await machineCreateThread(machineId, { workdir: '~/garden-planner' });
  if (!thread) throw new Error('The machine made no thread');
  // Operations that get just a session id look up its machine in the store, so the thread has to
  // be there before a test uses it.
  storage.getState().applySessions([thread]);
  sessionId = thread.id;
});
afterEach(() => local.end());

test('messages wait while the agent works, and can be withdrawn', async () => {
  // The agent is idle, so the message goes out at once and the returned queue is empty.
  expect(await sessionQueueMessage(sessionId, message('m1', 'hello'))).toEqual({
    messages: [],
    dispatched: true,
  });
  // There is no wait for idle since "m1", so this message finds the agent at work and stays in the
  // queue.
  const waiting = { ...message('m2', 'and then?'), replyTo: { excerpt: 'hello' } };
  expect(await sessionQueueMessage(sessionId, waiting)).toEqual({ messages: [waiting], dispatched: false });
  expect(await sessionQueueList(sessionId)).toEqual([waiting]);
  // The change leaves out `replyTo`. The expected row still has it: an update replaces the fields
  // it names and keeps the others.
  const change = { id: 'm2', text: 'and now?' };
  expect(await sessionQueueUpdate(sessionId, change)).toEqual([{ ...waiting, ...change }]);
  expect(await sessionQueueRemove(sessionId, 'm2')).toEqual({ messages: [], removed: true });
  // The message is already gone. Removing it again is no failure, but the answer says that nothing
  // was removed.
  expect(await sessionQueueRemove(sessionId, 'm2', { dispatch: true })).toMatchObject({ removed: false });
  // Lets the turn that "m1" started finish before the machine is ended.
  await local.idle(sessionId);
});

test('a command runs once it is allowed', async () => {
  await sessionQueueMessage(sessionId, message('m1', 'run echo one'));
  let requestId: string | undefined;
  // The id of the permission request is made during the turn, so the test waits for it in the
  // events sent to clients. The newest state of this session counts; `agentState` is JSON text
  // whose `requests` are keyed by id. Before such an event the fallback "{}" gives no key, and the
  // wait goes on.
  await local.clock.until(() => {
    const update = local.sentEvents.findLast(
      ({ name, payload }) => name === 'update-state' && payload.sid === sessionId,
    );
    [requestId] = Object.keys(JSON.parse(String(update?.payload.agentState ?? '{}')).requests ?? {});
    return requestId !== undefined;
  });
  await sessionAllow(sessionId, requestId ?? '', undefined, ['Bash(echo one)'], 'approved_for_session');
  await local.idle(sessionId);
  // The output "one" with its line break shows that the command really ran, not just that the
  // permission was accepted.
  expect((await local.items(sessionId)).find(({ type }) => type === 'tool-result')).toMatchObject({
    output: { stdout: 'one\n' },
  });
});

test('messages can be searched, read again, answered with an emoji, forked and rewound', async () => {
  await sessionQueueMessage(sessionId, message('m1', 'a purple cow'));
  // The turn has to be over before the search, so that the conversation no longer changes under
  // the checks that follow.
  await local.idle(sessionId);
  const found = await machineSearchSessions(machineId, { query: 'purple cow', limit: 50 });
  expect(found.results).toMatchObject([{ sessionId, hits: [{ messageId: 'm1', kind: 'user' }] }]);
  expect(await machineGetSessionMessageText(machineId, sessionId, 'm1')).toMatchObject({
    role: 'user',
    text: 'a purple cow',
  });

  expect(await machineReactToMessage(sessionId, 'm1', '🎉')).toBe(true);
  // The reaction must also reach the window's own store, under the session's id.
  expect(useReactionStore.getState().bySession.get(sessionId)?.size).toBe(1);
  // An unknown message gives false here, whereas the fork below reports the same mistake as an
  // error text.
  expect(await machineReactToMessage(sessionId, 'nothing', '🎉')).toBe(false);

  // The fork is made before the rewind, since it needs "m1" to exist still.
  const fork = await machineCreateForkThreadDetailed(machineId, sessionId, {
    title: 'Cows',
    messageId: 'm1',
  });
  expect(fork.session?.metadata).toMatchObject({
    name: 'Cows',
    contextSnapshot: { inheritedVisibleLastMessageId: 'm1' },
  });
  // An array must match in length too, so the fork holds "m1" and nothing that came after it in
  // the original.
  expect(await local.rows(fork.session?.id ?? '')).toMatchObject([{ id: 'm1', text: 'a purple cow' }]);
  expect(await machineCreateForkThreadDetailed(machineId, sessionId, { messageId: 'nothing' })).toEqual({
    session: null,
    error: 'message not found',
  });

  // Rewinding to a message takes away that message as well: "m1" was the first, so no row is left.
  expect(await machineRewindSession(machineId, sessionId, 'm1')).toBeGreaterThan(1);
  expect(await local.rows(sessionId)).toEqual([]);
});

test('the model, the permission mode, the sandbox and the goal are changed while the session runs', async () => {
  const [vendor] = await listAvailableVendors(machineId);
  if (!vendor) throw new Error('The machine has no vendor');
  // The two operations below take the vendor's own description of its controls, so the test passes
  // on what the machine reports.
  const { model, permissionMode } = vendor.capabilities.runtimeControls;
  expect(
    await sessionApplyRuntimeModelChange(sessionId, machineId, 'stand-in-thinking', 'high', model, true),
  ).toEqual({ outcome: 'applied', message: 'Updated the session model.' });
  expect(await sessionApplyPermissionModeChange(sessionId, 'plan', permissionMode)).toMatchObject({
    outcome: 'applied',
  });
  await sessionSetSandboxPolicy(sessionId, 'unrestricted');
  // One expectation serves for the store and for the machine. A change that reached just one of
  // them would fail one of the two checks below.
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

  // Having no goal is a normal answer, null, but pausing a goal that doesn't exist is refused.
  expect(await getSessionGoal(sessionId)).toBeNull();
  await expect(setSessionGoal(sessionId, { action: 'pause' })).rejects.toThrow('no goal');
});

test('a session can be started in a folder, renamed, read, archived, restored and deleted', async () => {
  const options = { machineId, directory: '~/orchard' };
  // Without approval, a missing folder leads to a question instead of a session. The same options
  // with the approval then start it.
  expect(await machineSpawnNewSession(options)).toMatchObject({ type: 'requestToApproveDirectoryCreation' });
  const spawned = await machineSpawnNewSession({
    ...options,
    approvedNewDirectoryCreation: true,
    initialGoal: { objective: 'Plant trees' },
  });
  // From here on `session()` and the calls below mean the spawned session, not the thread made
  // before the test.
  sessionId = spawned.sessionId ?? '';
  expect(session()).toMatchObject({ active: true, metadata: { machineId, vendor: 'norvo' } });
  expect(await getSessionGoal(sessionId)).toMatchObject({ objective: 'Plant trees', status: 'active' });
  await local.idle(sessionId);

  // The blanks around the name are dropped: " Trees " is stored as "Trees".
  expect(await machineSetSessionName(sessionId, ' Trees ')).toBe(true);
  expect(await machineSetSessionRead(sessionId, true)).toBe(true);
  expect(await machineGetSession(machineId, sessionId)).toMatchObject({
    unread: false,
    metadata: { name: 'Trees' },
  });

  const ids = (rows: readonly { id: string }[]) => rows.map(({ id }) => id);
  expect(await sessionArchive(sessionId)).toEqual({ success: true });
  // Archiving also takes the session out of the store. The calls that restore and delete it are
  // therefore given the machine's id.
  expect(session()).toBeUndefined();
  expect(ids(await machineListSessionsOrThrow(machineId))).not.toContain(sessionId);
  expect(ids(await machineListArchivedSessionsStrict(machineId))).toContain(sessionId);
  expect(await sessionUnarchive(sessionId, machineId)).toEqual({ success: true });
  expect(ids(await machineListSessionsOrThrow(machineId))).toContain(sessionId);
  expect(await sessionDelete(sessionId, machineId)).toMatchObject({ success: true });
  // The two reads tell of a deleted session differently: the probe names the outcome and the
  // machine, the plain read gives null.
  expect(await machineProbeSession(machineId, sessionId)).toEqual({ kind: 'notFound', machineId });
  expect(await machineGetSession(machineId, sessionId)).toBeNull();
});

test("a persona's main conversation begins anew", async () => {
  // Asks the machine each time, because the persona's main thread is expected to change during the
  // test.
  const main = async () => (await machineWobbaList(machineId))[0]?.mainThreadId ?? '';
  const before = await main();
  await sessionQueueMessage(before, message('m1', 'hello'));
  await local.idle(before);
  const { sessionId: fresh } = await machineConversationStartFresh(machineId, before);
  expect(fresh).not.toBe(before);
  // The new conversation must also have become the persona's main one; a new id alone wouldn't
  // show that.
  expect(await main()).toBe(fresh);
});

test('a machine delivers a message to a thread, and new threads get the permission mode of their project', async () => {
  expect(await machineSendThreadMessage(machineId, sessionId, 'a purple cow')).toMatchObject({
    success: true,
  });
  await local.idle(sessionId);
  expect((await local.rows(sessionId))[0]).toMatchObject({ text: 'a purple cow' });
  // A refused switch comes back as an answer with an error, so nothing is thrown here.
  expect(await sessionSwitch(sessionId, 'local')).toMatchObject({ error: 'the session has no terminal' });

  const workdir = '~/meadow';
  // The mode belongs to the folder and is set before the thread exists. The call below names no
  // mode, so "plan" can come just from the project.
  expect(await machineSetProjectPermissionMode(machineId, workdir, 'plan')).toEqual({ success: true });
  expect(await machineCreateThread(machineId, { workdir })).toMatchObject({ permissionMode: 'plan' });
});

test('files are read, listed, written and compared in the folder of the session', async () => {
  const { content } = await sessionReadFile(sessionId, 'todo.md');
  // File contents travel as base64, in both directions: the write below encodes its text with
  // `btoa`.
  expect(atob(content ?? '')).toContain('# To do');
  // A file above the limit is refused with a code, not cut to its first 5 bytes.
  expect(await sessionReadFile(sessionId, 'todo.md', { maxBytes: 5 })).toMatchObject({ code: 'too_large' });
  expect((await sessionListDirectory(sessionId, '.')).entries.map(({ name }) => name)).toContain('todo.md');
  expect(await sessionFileStat(sessionId, 'gone.md')).toMatchObject({ success: false });
  expect(await sessionWriteFile(sessionId, 'beds/north.md', btoa('peas'))).toMatchObject({ success: true });
  // The same path was written a moment ago without the fourth argument. With "outdated" there, the
  // write is refused, and the file stays in place for the listing below.
  expect(await sessionWriteFile(sessionId, 'beds/north.md', '', 'outdated')).toMatchObject({
    success: false,
  });
  expect(await sessionGetDirectoryTree(sessionId, 'beds', 1)).toMatchObject({
    tree: { children: [{ name: 'north.md' }] },
  });
  // Exit code 0 also shows that the session's folder lies in a git repository, since `git status`
  // fails outside one.
  expect(await sessionBash(sessionId, { command: 'git status --porcelain=v2' })).toMatchObject({
    exitCode: 0,
  });
  // No message was sent in this test, so there is nothing to compact and the size before is 0.
  expect(await sessionCompact(sessionId)).toMatchObject({ compacted: false, before: 0 });
});
