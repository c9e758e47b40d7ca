/*
 * Checks how session rows enter the store, merge with what is there, and leave it again. Most
 * tests fill a new store through storeWith, then apply further rows or call actions, and read the
 * row back together with the count of notifications. The device's storage, the visibility guard
 * and the engine port live outside the store and are shared by the tests. The storage is therefore
 * cleared before each test, and the tests that mark sessions in the guard use ids that no other
 * test has.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { sessionVisibilityGuard } from '../session/visibilityGuard';
import {
  loadMessageEdit,
  loadSessionDrafts,
  loadSessionFastModes,
  loadSessionPermissionModes,
  loadSessionRuntimeEfforts,
  loadSessionSandboxPolicies,
  saveMessageEdit,
  saveSessionDrafts,
  saveSessionFastModes,
  saveSessionPermissionModes,
  saveSessionRuntimeEfforts,
  saveSessionSandboxPolicies,
} from '../settings/persistence';
import { installEnginePort } from './enginePort';
import { createStorage } from './storage';
import { machineRow, sessionRow, textRecord } from './testRecords.fixture';
import type { IncomingSession, Session } from './types';

beforeEach(() => defaultKeyValueStore.clearAll());

/** A store with these sessions, and a count of its notifications from now on. */
function storeWith(...rows: IncomingSession[]) {
  // The listener is added after the first rows are in, so the count starts at zero.
  const store = createStorage();
  store.getState().applySessions(rows);
  const notified = vi.fn();
  store.subscribe(notified);
  const row = (id = 'a') => store.getState().sessions.get(id) ?? expect.fail(`There is a session ${id}`);
  // The spread copies the state as it is now. The actions in it keep working, but its data, such
  // as the sessions map, can go stale, so tests read later data through row or getState.
  return { ...store.getState(), getState: store.getState, row, notified };
}

describe('a list of sessions', () => {
  test('that brings nothing new notifies nobody, and updates the last heartbeat in place', () => {
    // A function, so that each call makes new objects. The second list then equals the first in
    // content only, and the store cannot pass the test by comparing identities.
    const rows = () => [sessionRow({ goal: null }), sessionRow({ id: 'b', thinking: true, thinkingAt: 5 })];
    const { applySessions, row, notified } = storeWith(...rows());
    const before = row();
    applySessions(rows().map((same) => ({ ...same, activeAt: 99 })));
    expect(notified).not.toHaveBeenCalled();
    expect(row()).toBe(before);
    // The row object taken before the second list carries the new time itself: a heartbeat alone
    // changes the object without replacing it.
    expect(before.activeAt).toBe(99);
  });

  test('keeps the objects of the rows that it does not change', () => {
    const { applySessions, row } = storeWith(sessionRow(), sessionRow({ id: 'b' }));
    // Taken before the second list, to compare identities afterwards: only a has a new updatedAt,
    // so only a may get a new object.
    const [a, b] = [row('a'), row('b')];
    applySessions([sessionRow({ updatedAt: 2 }), sessionRow({ id: 'b' })]);
    expect([row('a') === a, row('b') === b]).toEqual([false, true]);
  });

  // Each case gives its name, what the first and the second row add to the standard one, and the
  // fields expected after the merge. Old mode names are folded: yolo is expected as default, and
  // read-only as plan. An inactive session has its last activity time as presence, hence the 7.
  test.each<[string, Partial<IncomingSession>, Partial<IncomingSession>, Partial<Session>]>([
    [
      'the machine’s own report of its connection counts',
      {},
      { connected: false, activeAt: 7 },
      { presence: 7 },
    ],
    [
      'a title is not lost to a row that still lacks it',
      { metadata: { path: '/', host: 'h', name: 'Taxes' }, projection: { title: 'Taxes' } },
      { metadata: { path: '/', host: 'h', name: '新对话' }, projection: { title: '新对话' } },
      { metadata: { path: '/', host: 'h', name: 'Taxes' }, projection: { title: 'Taxes' } },
    ],
    [
      'a request that is completed is not open any more',
      {},
      {
        agentState: {
          requests: { x: { tool: 'Bash' }, y: { tool: 'Edit' } },
          completedRequests: { x: { status: 'approved' } },
        },
      },
      { agentState: { requests: { y: { tool: 'Edit' } }, completedRequests: { x: { status: 'approved' } } } },
    ],
    [
      'what a row leaves out stays',
      { contextTokens: 5, unread: true, goalStatus: 'active', lastReplyTurnId: 't' },
      { contextTokens: null },
      { contextTokens: 5, unread: true, goalStatus: 'active', lastReplyTurnId: 't' },
    ],
    [
      'null takes away the goal and the last reply',
      { goalStatus: 'active', lastReplyTurnId: 't', lastMessagePreview: { text: 'Hi', at: 1, seq: 1 } },
      { goalStatus: null, lastReplyTurnId: null, lastMessagePreview: null },
      { goalStatus: null, lastReplyTurnId: null, lastMessagePreview: null },
    ],
    [
      'the draft of this device wins over the machine’s, but the machine’s runtime choices win',
      { draft: 'Hello', permissionMode: 'plan', runtimeEffort: 'high', fastMode: false },
      { draft: 'Bye', permissionMode: 'yolo', runtimeEffort: 'low', fastMode: true },
      { draft: 'Hello', permissionMode: 'default', runtimeEffort: 'low', fastMode: true },
    ],
    [
      'the permission mode may come with the metadata, under an older name',
      { permissionMode: 'unheard-of' },
      { metadata: { path: '/', host: 'h', permissionMode: 'read-only' } },
      { permissionMode: 'plan' },
    ],
  ])('%s', (_name, first, second, expected) => {
    const { applySessions, row } = storeWith(sessionRow(first));
    applySessions([sessionRow(second)]);
    // Compares only the fields that the case names, so a case says nothing about the rest of the
    // row.
    expect(row()).toMatchObject(expected);
  });

  test('a choice made here stays until the machine has received it; then another device may change it', () => {
    // The sandbox policy travels as a field of the row, the permission mode inside its metadata,
    // so the test covers both ways in which a machine reports a choice.
    const reported = (sandboxPolicy: string, mode: string) =>
      sessionRow({ sandboxPolicy, metadata: { path: '/', host: 'h', permissionMode: mode } });
    const { applySessions, row, ...store } = storeWith(reported('workspace_write', 'default'));
    const shown = () => [row().sandboxPolicy, row().permissionMode];
    store.updateSessionSandboxPolicy('a', 'unrestricted');
    store.updateSessionPermissionMode('a', 'plan');
    // The machine still reports the values that the two choices replaced, so they count as
    // outdated and the choices stay.
    applySessions([reported('workspace_write', 'default')]);
    // A copy of the store's own row is no report from the machine. It is recognised by its
    // replacedChoices object, which is the current one. Otherwise unrestricted would look
    // confirmed here, and the next outdated report would undo the choice.
    applySessions([{ ...row(), unread: true }]);
    expect(shown()).toEqual(['unrestricted', 'plan']);
    // This report confirms both choices, so the replaced values are forgotten. The next one can
    // then set workspace_write again, although that is the value the user had replaced.
    applySessions([reported('unrestricted', 'plan')]);
    applySessions([reported('workspace_write', 'acceptEdits')]);
    expect(shown()).toEqual(['workspace_write', 'acceptEdits']);
    // The server passes on only what has changed.
    applySessions([{ ...row(), metadata: reported('', 'plan').metadata }]);
    // The copied row still says acceptEdits in its own field, but its metadata differs from the
    // current one, so the mode in the metadata wins. The sandbox policy is not taken from a copied
    // row and stays.
    expect(shown()).toEqual(['workspace_write', 'plan']);
  });

  test('does not bring back what the user deleted or archived here', () => {
    sessionVisibilityGuard.markDeleted('deleted');
    sessionVisibilityGuard.markArchived('archived');
    const rows = [sessionRow({ id: 'deleted' }), sessionRow({ id: 'archived' })];
    const { applySessions, getState } = storeWith(...rows);
    expect(getState().sessions.size).toBe(0);
    // Lifts the mark of one session only, so of the same two rows just this one comes in.
    sessionVisibilityGuard.markUnarchived('archived');
    applySessions(rows);
    expect([...getState().sessions.keys()]).toEqual(['archived']);
  });

  test('brings back what another device has restored, once its machine is asked again', () => {
    // Must come before the sessions are marked, so that the marks and the wait further down go by
    // the same faked clock.
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const rows = [sessionRow({ id: 'restored' }), sessionRow({ id: 'removed' })];
    const { applySessions, deleteSession, getState } = storeWith(...rows);
    // The two maps stand for requests begun before and after the sessions were removed here. The
    // store tells by them whether an answer can still show the old state.
    const { sessions: before } = getState();
    for (const { id } of rows) deleteSession(id);
    sessionVisibilityGuard.markArchived('restored');
    sessionVisibilityGuard.markDeleted('removed');
    const { sessions: after } = getState();
    // Sends the same rows again and gives the ids then shown. Without a map the rows count as
    // pushed, not as the answer to a request.
    const shownFrom = (atRequestStart?: typeof before) => {
      applySessions(rows, atRequestStart);
      return [...getState().sessions.keys()];
    };
    // The machine may still be ending it.
    expect(shownFrom(after)).toEqual([]);
    const refreshSessions = vi.fn();
    installEnginePort({ refreshSessions });
    expect(shownFrom()).toEqual([]);
    expect(refreshSessions).not.toHaveBeenCalled();
    // Until this time has passed, a row for an archived session neither brings it back nor causes
    // a new request.
    vi.advanceTimersByTime(10_000);
    expect(shownFrom()).toEqual([]);
    // A pushed row does not restore the session by itself, even now, but it makes the store ask
    // the machines again.
    expect(refreshSessions).toHaveBeenCalledOnce();
    // This request began while the sessions were still in the store, so its answer may be older
    // than their removal and is not believed.
    expect(shownFrom(before)).toEqual([]);
    // Only an answer to a request begun after the removal restores a session, and only an archived
    // one: the deleted one stays away.
    expect(shownFrom(after)).toEqual(['restored']);
  });
});

describe('after a restart', () => {
  // Runs after the clearing at the top of the module. Session b has a choice of every kind, a has
  // only a draft, and gone has a draft but no row in most of these tests.
  beforeEach(() => {
    saveSessionDrafts({ a: 'First', b: 'Second', gone: 'Third' });
    saveSessionPermissionModes({ b: 'read-only' });
    saveSessionRuntimeEfforts({ b: 'high' });
    saveSessionFastModes({ b: true });
    saveSessionSandboxPolicies({ b: 'read_only' });
  });

  // What b's row should show. The stored mode is read-only, which is folded to plan when it seeds
  // the row.
  const choices = {
    draft: 'Second',
    permissionMode: 'plan',
    runtimeEffort: 'high',
    fastMode: true,
    sandboxPolicy: 'read_only',
  };

  test('the user’s choices wait for the machines that send their sessions later', () => {
    const { applySessions, updateSessionDraft, row } = storeWith(sessionRow());
    updateSessionDraft('a', 'First!');
    // Typing in a rewrites the whole stored record, so it must carry along the drafts of sessions
    // whose rows have not come yet.
    expect(loadSessionDrafts()).toEqual({ a: 'First!', b: 'Second', gone: 'Third' });

    // A list may name a session twice.
    applySessions([sessionRow({ id: 'b' }), sessionRow({ id: 'b', updatedAt: 2 })]);
    // The first of the two rows takes the stored choices; the second merges with that result and
    // must not lose them.
    expect(row('b')).toMatchObject(choices);
  });

  test('a draft that another tab has stored survives the typing in this one', () => {
    const { updateSessionDraft } = storeWith(sessionRow(), sessionRow({ id: 'b' }));
    // Writing to the storage directly plays the part of the other tab. This tab's row b still
    // holds Second, which must not be written back over the newer draft.
    saveSessionDrafts({ a: 'First', b: 'From the other tab' });
    updateSessionDraft('a', 'First!');
    expect(loadSessionDrafts()).toEqual({ a: 'First!', b: 'From the other tab' });
  });

  test('a draft that another tab sends before the row has come does not come back', () => {
    const { applySessions, row } = storeWith(sessionRow());
    // Stored without b, as if another tab had sent that draft after this store was made. It passes
    // only if the drafts are read again when b's row arrives.
    saveSessionDrafts({ a: 'First' });
    applySessions([sessionRow({ id: 'b' })]);
    expect(row('b').draft).toBeNull();
  });

  test('a choice that was taken up does not come back once it is changed', () => {
    const { applySessions, row, ...store } = storeWith(sessionRow({ id: 'b' }));
    // A draft of spaces counts as none: the row gets null and the stored entry goes away.
    store.updateSessionDraft('b', '  ');
    store.updateSessionPermissionMode('b', 'acceptEdits');
    // The default effort is not worth remembering, so choosing it deletes the stored high and
    // leaves an empty record.
    store.updateSessionRuntimeEffort('b', 'default');
    applySessions([sessionRow({ id: 'b', updatedAt: 2 })]);
    expect(row('b')).toMatchObject({ draft: null, permissionMode: 'acceptEdits', runtimeEffort: 'default' });
    expect(loadSessionDrafts()).toEqual({ a: 'First', gone: 'Third' });
    expect(loadSessionPermissionModes()).toEqual({ b: 'acceptEdits' });
    expect(loadSessionRuntimeEfforts()).toEqual({});
  });

  test('a deleted session leaves no choice behind, whether its row had come or not', () => {
    const { applySessions, deleteSession, updateSessionDraft, row } = storeWith(
      sessionRow(),
      sessionRow({ id: 'b' }),
    );
    saveMessageEdit('b', 'm', 'Changed');
    deleteSession('b');
    // There is no row for this id, only a stored draft, and deleting must clear that as well.
    deleteSession('gone');
    // Saves the drafts once more, which would bring back b and gone if the store wrote them from a
    // copy in memory.
    updateSessionDraft('a', 'First');
    expect(loadSessionDrafts()).toEqual({ a: 'First' });
    expect(loadMessageEdit('b', 'm')).toBeUndefined();
    const others = [
      loadSessionPermissionModes(),
      loadSessionRuntimeEfforts(),
      loadSessionFastModes(),
      loadSessionSandboxPolicies(),
    ];
    expect(others).toEqual([{}, {}, {}, {}]);
    applySessions([sessionRow({ id: 'gone' })]);
    // The row does come in, since deleteSession alone sets no mark in the visibility guard, but it
    // finds no draft to take up.
    expect(row('gone').draft).toBeNull();
  });
});

test('an agent state reaches the transcript once for each version, and new requests are announced to the voice agent', () => {
  const sendVoiceText = vi.fn();
  // Session a is the one in the voice conversation, so its requests are to be spoken.
  installEnginePort({ getCurrentRealtimeSessionId: () => 'a', sendVoiceText });
  const { applySessions, upsertSessionMessages, getState } = storeWith(sessionRow());
  const call = {
    type: 'tool-call',
    id: 'x',
    name: 'Bash',
    uuid: 'u',
    parentUUID: null,
    description: null,
  } as const;
  // The call has the id x, the same as the key of the request below. That is how an agent state
  // finds its tool call in the transcript.
  upsertSessionMessages('a', [{ ...textRecord(1), role: 'agent', content: [call] }]);
  const permission = () => {
    const message = getState().sessionMessages.get('a')?.messages[0];
    return message?.kind === 'tool-call'
      ? message.tool.permission?.status
      : expect.fail('There is a tool call');
  };

  const asks = { agentState: { requests: { x: { tool: 'Bash' } } }, agentStateVersion: 1 };
  applySessions([sessionRow(asks)]);
  applySessions([sessionRow(asks)]);
  expect(sendVoiceText.mock.calls).toEqual([['The agent is requesting permission to use the Bash tool']]);

  const denied = { agentState: { completedRequests: { x: { status: 'denied' } } } } as const;
  applySessions([sessionRow({ ...denied, agentStateVersion: 1 })]);
  // The content is new but the version is still 1, so the transcript does not get it. With version
  // 2 it does.
  expect(permission()).not.toBe('denied');
  applySessions([sessionRow({ ...denied, agentStateVersion: 2 })]);
  expect(permission()).toBe('denied');

  // An agent that has restarted counts from 1 again, and older machines send no versions.
  const answered = (status: 'canceled' | 'approved') => ({ completedRequests: { x: { status } } });
  // Passing the current rows makes this the answer to a request during which nothing has arrived.
  // Version 1 is then accepted although the store has 2; as a pushed row it would count as
  // overtaken.
  applySessions(
    [sessionRow({ agentState: answered('canceled'), agentStateVersion: 1 })],
    getState().sessions,
  );
  expect(permission()).toBe('canceled');
  applySessions([sessionRow({ agentState: answered('approved'), agentStateVersion: undefined })]);
  // Without a version the row keeps the store's 1, and yet its state reaches the transcript.
  expect(permission()).toBe('approved');
  // The port outlives this test, so it is replaced by one without a voice session.
  installEnginePort({ getCurrentRealtimeSessionId: () => null, sendVoiceText: () => {} });
});

test('a turn that starts clears the error of the last one; an update that is older or the same notifies nobody', () => {
  const { applySessionActivity, applySessionUnread, row, notified } = storeWith(
    sessionRow({ thinkingAt: 100, lastTurnError: true }),
  );
  // The row has been in its state since 100, so a start at 99 is outdated. The session is also
  // read already, so the next call changes nothing either.
  applySessionActivity('a', { kind: 'turn-start', at: 99 });
  applySessionUnread('a', false);
  expect(notified).not.toHaveBeenCalled();
  applySessionActivity('a', { kind: 'turn-start', at: 200 });
  applySessionUnread('a', true, 'turn');
  expect(row()).toMatchObject({
    thinking: true,
    lastTurnError: false,
    unread: true,
    lastReplyTurnId: 'turn',
  });
  // Marking the session as read takes no turn id and leaves the last one in place.
  applySessionUnread('a', false);
  expect(row()).toMatchObject({ unread: false, lastReplyTurnId: 'turn' });
});

test('a goal that ends takes its status with it', () => {
  const { updateSessionGoal, row } = storeWith(sessionRow({ goalStatus: 'blocked', lastTurnError: true }));
  updateSessionGoal('a', null);
  expect(row()).toMatchObject({ goal: null, goalStatus: null, lastTurnError: false });
});

test('a session that another machine lists as its own stays with its machine while the account has that one', () => {
  const { applySessions, applyMachines, row } = storeWith(sessionRow());
  const claimed = sessionRow({ seq: 9, metadata: { path: '/', host: 'thief', machineId: 'other' } });
  applyMachines([machineRow()]);
  // Neither the higher seq nor being the answer to a request lets the other machine take the
  // session over, as the account still has machine m.
  applySessions([claimed], new Map([['a', row()]]));
  expect(row().metadata?.machineId).toBe('m');
  // With true, the empty list replaces the known machines, so m is gone and the same claim is
  // accepted.
  applyMachines([], true);
  applySessions([claimed]);
  expect(row().metadata?.machineId).toBe('other');
});

test('a deleted session leaves nothing but its outbox', () => {
  const { getState, notified, ...store } = storeWith(sessionRow());
  const artifact = { id: 'f', sessionId: 'a', canonicalPath: '/f', updatedAtMs: 1, toolCallId: 'x' };
  store.upsertSessionMessages('a', [textRecord(1)]);
  store.applySessionArtifacts('a', [artifact]);
  store.recordSessionArtifactCall('a', artifact);
  store.applyLiveStream('a', { kind: 'stream-start' });
  store.markLiveStreamInterrupted('a', true);
  // Looks through every map in the state for the session's id, so a newly added map is covered
  // without being named here. If this setup fills it, the expected count of seven has to grow.
  const keyedById = () =>
    Object.entries(getState()).flatMap(([key, value]) =>
      value instanceof Map && value.has('a') ? [key] : [],
    );
  expect(keyedById()).toHaveLength(7);
  store.deleteSession('a');
  expect(keyedById()).toEqual([]);

  // The first deletion did notify, so the count is reset before the second, which finds nothing to
  // remove.
  notified.mockClear();
  store.deleteSession('a');
  expect(notified).not.toHaveBeenCalled();
});
