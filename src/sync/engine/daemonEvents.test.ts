/*
 * Checks what relayed daemon events do to the engine and the store, and which ones are refused.
 * Each test pushes a notification through the engine and then compares the recorded calls, the
 * store or what a subscriber received. The setup gives the machine "m" the session "a" and a live
 * subscriber, so a refusal can be tested by sending the same event as the machine "other". Many
 * tests repeat a refused event in an accepted form, which shows that the refusal had the intended
 * cause and was not due to a broken payload.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { subscribeAppEvent } from '../machines/appEvents';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { addLiveSubscriber, removeLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { TRANSCRIPT_VIEW_SYNC_V2 } from '../transcriptLoader/openRoute';
import { installFeaturePorts } from './featurePorts';
import { liveEngine } from './liveEngine.fixture';

let engine: ReturnType<typeof liveEngine>;

beforeEach(() => {
  engine = liveEngine();
  engine.addSessions([sessionRow()]);
  // The capability lets a message join the transcript's window. Without it, an appended message
  // would always take the way of upsert and reload.
  storage.getState().applyDaemonInfo('m', { version: '1', capabilities: [TRANSCRIPT_VIEW_SYNC_V2] });
  addLiveSubscriber('a');
});

// The subscription is kept outside the engine, so a new engine doesn't end it and it would last
// into the next test.
afterEach(() => removeLiveSubscriber('a'));

/** Relays an event as the server does, from the machine "m", which has the session "a". */
async function announce(channel: string, data: unknown, sourceMachineId = 'm'): Promise<string[]> {
  await engine.push('ephemeral', { type: 'daemon-notification', sourceMachineId, channel, data });
  return engine.takeCalls();
}

/**
 * Wraps the event as the server does for events of sessions: the outer channel is fixed, and the
 * inner one names the event. An event whose table entry expects the other wrapping is ignored as
 * unknown.
 */
const announceSession = (channel: string, payload: unknown, sourceMachineId?: string) =>
  announce('local-session-event', { channel, payload }, sourceMachineId);

/**
 * Has no seq, so it has no place in a window and is upserted, whatever state the transcript is in.
 */
const message = { id: 'r9', createdAt: 9, role: 'assistant', text: 'Hello' };
const ofA = (change: object) => ({ sessionId: 'a', ...change });

/** Session events, and the calls to the engine that they cause. */
const sessionEvents: [channel: string, payload: object, calls: string[]][] = [
  ['local-session:pending-queue', ofA({}), ['invalidatePendingQueue a']],
  [
    'local-session:state-update',
    ofA({ agentState: '{}', version: 2 }),
    ['applySessions a', 'invalidatePendingQueue a', 'reloadSessionMessages a'],
  ],
  ['local-session:metadata-update', ofA({ metadata: '{"path":"/new"}', version: 2 }), ['applySessions a']],
  ['local-session:dirty', ofA({ rev: 3 }), ['onSessionDirtyHint a']],
  [
    'local-session:message-appended',
    ofA({ message }),
    ['upsertSessionMessages r9', 'reloadSessionMessages a'],
  ],
  [
    'local-session:session-upsert',
    { session: sessionRow({ updatedAt: 9 }) },
    ['applySessions a', 'reloadSessionMessages a'],
  ],
  ['local-session:subagents-updated', ofA({ kind: 'created' }), ['sessionsSync']],
  ['local-session:live-mode-marked', ofA({}), ['sessionsSync']],
  ['agent-profile-updated', { profileId: 'p', name: ' Ada ' }, ['applySessions a']],
];

test.each(sessionEvents)('%s is applied for its own machine alone', async (channel, payload, calls) => {
  // The owner is needed for the last row of the table: a new name for the profile "p" changes only
  // sessions that belong to that profile.
  engine.addSessions([sessionRow({ projection: { surface: ownedBy('p') } })]);
  // Must come first, while the event would still change something. The recorded calls have to be
  // empty here, and the same payload from "m" then has to cause them.
  expect(await announceSession(channel, payload, 'other')).toEqual([]);
  expect(await announceSession(channel, payload)).toEqual(calls);
});

test.each<[string, object]>([
  ['local-session:unread-changed', ofA({ unread: true })],
  ['local-session:alive', ofA({ active: true, thinking: true, activeAt: 9 })],
  ['local-session:transient', ofA({ payload: streamStart() })],
  ['local-session:session-removed', ofA({})],
  ['local-session:project-archived', { machineId: 'm', workdir: '/work' }],
])('%s changes the store for its own machine alone', async (channel, payload) => {
  // Gives project-archived something to archive. It is added before the state is remembered, so
  // that it doesn't count as the event's change.
  storage.getState().upsertThreadProject({ machineId: 'm', workdir: '/work' });
  const before = storage.getState();
  await announceSession(channel, payload, 'other');
  // Compares identity, so even an update that wrote equal values would fail here.
  expect(storage.getState()).toBe(before);
  await announceSession(channel, payload);
  expect(storage.getState()).not.toBe(before);
});

test.each<[string, object]>([
  ['local-session:state-update', ofA({ agentState: '{', version: 2 })],
  ['local-session:metadata-update', ofA({ metadata: '{"name":"No place"}', version: 2 })],
  ['local-session:subagents-updated', ofA({ kind: 'updated' })],
  ['local-session:session-upsert', { session: { title: 'No id' } }],
  ['local-session:session-upsert', { session: sessionRow({ seq: 0, updatedAt: 9 }) }],
  ['agent-profile-updated', { profileId: 'p', name: '  ' }],
  ['local-session:live-mode-marked', {}],
  ['', {}],
])('%s with %j calls nothing', async (channel, payload) => {
  // The sender is the session's own machine, so nothing but the content can stop these events:
  // broken JSON, incomplete metadata, a missing id, a blank name or an unknown channel.
  expect(await announceSession(channel, payload)).toEqual([]);
});

test('a message joins the transcript’s window once that is on the screen', async () => {
  // The numbers place the message directly after row 2. At first the window has not been painted,
  // so even with them the message is upserted.
  const appended = ofA({ message: { ...message, seq: 3, prevSeq: 2 } });
  expect(await announceSession('local-session:message-appended', appended)).toContain(
    'upsertSessionMessages r9',
  );
  await engine.sync.transcriptSyncRunner.dispatch('a', { kind: 'open-viewport' });
  // Discards the calls that opening the viewport caused, so that the next comparison sees only
  // those of the message.
  engine.takeCalls();
  // The exact list also shows what no longer happens: once the message is appended to the window,
  // there is no upsert and no reload. The pending queue is left alone too, as nothing was
  // submitted from here.
  expect(await announceSession('local-session:message-appended', appended)).toEqual(['publish append 3']);
});

test('a machine’s snapshot is accepted only from that machine', async () => {
  const snapshot = { machineId: 'm', disk: 1 };
  // The two refusals have different causes. The first snapshot names a machine that is not its
  // sender; the second names none, and the sender is not filled in for it.
  await announce('machine-snapshot-update', snapshot, 'other');
  await announce('machine-snapshot-update', { disk: 1 });
  expect(storage.getState().machineSnapshots.size).toBe(0);
  await announce('machine-snapshot-update', snapshot);
  expect(storage.getState().machineSnapshots.get('m')).toEqual(snapshot);
});

test('only the tabs of a session’s own machine are shown, and only while the account is signed in', async () => {
  const ingestRelayedPaneReadModel = vi.fn();
  installFeaturePorts({ ingestRelayedPaneReadModel });
  const relayCommand = (command: string, sourceMachineId: string, current: boolean) =>
    engine.push(
      'ephemeral',
      {
        type: 'daemon-notification',
        sourceMachineId,
        channel: 'browser-pane-command',
        data: ofA({ command }),
      },
      { current: () => current },
    );
  // Each of these three differs from the accepted call below in one point: the machine, the guard
  // or the command. So each check has to refuse on its own.
  await relayCommand('tabs-sync', 'other', true);
  await relayCommand('tabs-sync', 'm', false);
  await relayCommand('open-tab', 'm', true);
  expect(ingestRelayedPaneReadModel).not.toHaveBeenCalled();
  await relayCommand('tabs-sync', 'm', true);
  expect(ingestRelayedPaneReadModel).toHaveBeenCalledOnce();
});

test('features that keep data of their own are notified', async () => {
  const onEvent = vi.fn();
  const ends = [
    subscribeAppEvent('norvo:card-updated', onEvent),
    subscribeAppEvent('norvo:scheduled-tasks-updated', onEvent),
  ];
  await announce('card-updated', { id: 'c' });
  // The task id is a number where a text is expected, so it arrives as null, as do the fields that
  // are absent. The time is kept.
  await announceSession('scheduled-tasks-updated', { updatedAt: 5, taskId: 7 });
  const task = { action: null, taskId: null, sessionId: null, machineId: null, updatedAt: 5 };
  // Flattening the calls lists the payloads in the order of arrival. The card has gained the
  // machineId of its sender, which it did not carry itself.
  expect(onEvent.mock.calls.flat()).toEqual([{ id: 'c', machineId: 'm' }, task]);
  // Ends the subscriptions, which are not tied to the engine and would otherwise outlive the test.
  for (const end of ends) end();
});

test.each([
  ['names another machine', { machineId: 'other' }],
  ['names another machine as its source', { sourceMachineId: 'other' }],
  ["names another machine's conversation", { sessionId: 'b' }],
])('a request that %s is not shown', async (_, forged) => {
  const row = sessionRow({ id: 'b' });
  // Puts the session "b" on the machine "other". In the third case the request names no machine at
  // all, so only this stored session can show that "m" has no right to it.
  engine.addSessions([{ ...row, metadata: row.metadata && { ...row.metadata, machineId: 'other' } }]);
  const onEvent = vi.fn();
  const requests = [
    ['card-updated', 'card', 'norvo:card-updated'],
    ['user-question-updated', 'question', 'norvo:user-question-updated'],
    ['secret-prompt-updated', 'prompt', 'norvo:secret-prompt-updated'],
  ] as const;
  const ends = requests.map(([, , name]) => subscribeAppEvent(name, onEvent));
  // The forged field sits inside the card, question or prompt, not beside it, so the check has to
  // look into the nested record.
  for (const [channel, field] of requests) await announce(channel, { [field]: { id: 'r', ...forged } });
  expect(onEvent).not.toHaveBeenCalled();
  // The same three channels pass once the request names a session of "m", so the silence before
  // came from the forged fields.
  for (const [channel, field] of requests) await announce(channel, { [field]: { id: 'r', sessionId: 'a' } });
  expect(onEvent).toHaveBeenCalledTimes(requests.length);
  for (const end of ends) end();
});

function ownedBy(ownerProfileId: string) {
  return { kind: 'chat', ownerProfileId };
}

/**
 * A text and not an object, because the payload of a transient event is itself a record in JSON,
 * which is parsed separately.
 */
function streamStart(): string {
  const data = { type: 'stream-start' };
  return JSON.stringify({ role: 'agent', content: { type: 'acp', provider: 'norvo', data } });
}
