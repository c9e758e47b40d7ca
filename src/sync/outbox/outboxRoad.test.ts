/** The outbox with the real socket client, a real server and a machine whose agent works while the user writes. */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { z } from 'zod';
import { AuthTokensSchema } from '@/auth/credentials';
import { startMachineOn } from '../../../local-platform/machine/machine';
import { TestClock } from '../../../local-platform/machine/testMachine';
import { type LocalPlatform, startPlatform } from '../../../local-platform/server/platform';
import { apiSocket } from '../apiSocket';
import { askMachine } from '../ops/envelope';
import { sessionQueueMessage, sessionQueueRemove } from '../ops/messageQueue';
import { machineCreateThread } from '../ops/sessionSpawn';
import { setServerUrl } from '../server/serverConfig';
import { storage } from '../store/storage';
import { addLiveSubscriber, removeLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { TranscriptRequestScopes } from '../transcript/loadRules/requestScopes';
import type { PersistedRow } from '../transcript/records/persistedRows';
import { parseAppendedLocalSessionMessage } from '../transcript/records/recordReaders';
import {
  applyAppendedPersistedSessionMessage,
  normalizePersistedSessionMessages,
} from '../transcript/records/replayPersistedRows';
import { TranscriptCursorRuntime } from '../transcript/windowSync/transcriptCursorRuntime';
import { createMessageDispatch } from './messageDispatch';
import { createOutbox } from './outbox';
import { composed } from './outbox.fixture';

/** The time that the socket client may take to reconnect. */
const RECONNECTED = { timeout: 10_000 };

/**
 * The machine is started with this clock, and the test later calls `until` on it to wait for the
 * agent's work.
 */
const machineClock = new TestClock();
/** Ends the clients' connections after the machine has carried out the next operation of this name, before it answers. */
let loseAnswerTo: string | null = null;

/**
 * `message` stays unknown here because the handler passes it on as it came; only a missing or
 * non-string `sid` makes the parse throw.
 */
const AppendedSchema = z.object({ sid: z.string(), message: z.unknown() });

let platform: LocalPlatform;
let folder: string;
/**
 * Unset until `beforeAll` has made the thread, which is why the reconnect handler checks it. The
 * outbox callbacks read it when they are called, not when the outbox is created.
 */
let sessionId: string;

/**
 * Asks the machine itself, not the store, so the test can also compare its end result with the
 * machine's own record. An answer without a `messages` array counts as no rows, and a row that
 * can't be parsed is dropped.
 */
const readRows = async (params: object): Promise<PersistedRow[]> => {
  const answer = await askMachine(platform.machine.id, 'get-session-messages', { sessionId, ...params });
  const rows: unknown[] = Array.isArray(answer.messages) ? answer.messages : [];
  return rows.flatMap((row) => parseAppendedLocalSessionMessage(row) ?? []);
};

/**
 * Uses `outbox`, which is declared further down. That works because nothing calls this before the
 * module has been evaluated.
 */
async function loadTranscript(): Promise<void> {
  const page = normalizePersistedSessionMessages(sessionId, await readRows({ limit: 200 }));
  outbox.upsertSessionMessages(sessionId, page);
}

const outbox = createOutbox({
  transcriptScopes: new TranscriptRequestScopes(),
  transcriptCursor: new TranscriptCursorRuntime({
    pullDelta: async () => ({ rev: null, reset: false }),
    pullPage: async () => ({ rev: null }),
    isOpen: () => true,
    // With the cursor unsupported and its pulls answering without a revision, rows reach the store
    // through `loadTranscript`, the details loader and the appended-message handler.
    supported: () => false,
  }),
  getCredentials: () => null,
  residentTailContinuable: () => false,
  loadVisibleSessionMessages: loadTranscript,
  // A reload may run while the connection is cut. Its failure is swallowed because an unhandled
  // rejection would fail the whole test run.
  reloadSessionMessages: () => void loadTranscript().catch(() => {}),
  loadSessionMessageDetails: async (_, messageIds) =>
    normalizePersistedSessionMessages(sessionId, await readRows({ messageIds }), {
      applyEffects: false,
    }),
});

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'outbox-'));
  platform = await startPlatform({ folder }, async (options) => {
    const machine = await startMachineOn({ ...options, clock: machineClock });
    return {
      ...machine,
      // The real machine acts first and the network drops before the answer goes back, so the
      // client can't tell whether the operation happened. The name is cleared before the drop, so
      // that a repeated call of the same operation gets its answer.
      async call(call) {
        const answer = await machine.call(call);
        if (call.method === loseAnswerTo) {
          loseAnswerTo = null;
          await platform.faults.cause({ drop: 'network' });
        }
        return answer;
      },
    };
  });
  const signIn = await fetch(`${platform.url}/v1/auth/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(platform.account),
  });
  setServerUrl(platform.url);
  // The handlers are registered before `initialize` opens the connection, so nothing that comes
  // with connecting can be missed.
  apiSocket.onMessage('message-appended', (payload) => {
    const { sid, message } = AppendedSchema.parse(payload);
    applyAppendedPersistedSessionMessage(sid, message, outbox.upsertSessionMessages);
  });
  apiSocket.onStatusChange(storage.getState().setSocketStatus);
  // Notices sent during a cut don't arrive, so both the queues and the transcript are read again.
  apiSocket.onReconnected(() => {
    outbox.refreshOpenSessionQueues();
    if (sessionId) void loadTranscript();
  });
  const { accessToken: token } = AuthTokensSchema.parse(await signIn.json());
  apiSocket.initialize({ endpoint: platform.url, token });

  const thread = await machineCreateThread(platform.machine.id, {});
  if (!thread) throw new Error('The machine made no thread');
  storage.getState().applySessions([thread]);
  sessionId = thread.id;
  addLiveSubscriber(sessionId);
});

afterAll(async () => {
  // The clients end before the platform they talk to, and the folder goes last because the machine
  // may use it until the platform is closed.
  outbox.endOutbox();
  removeLiveSubscriber(sessionId);
  apiSocket.disconnect();
  await platform.close();
  await rm(folder, { recursive: true, maxRetries: 10 });
});

const dispatch = createMessageDispatch({
  outbox: { ...outbox, reloadSessionMessages: () => void loadTranscript().catch(() => {}) },
  queueMessage: sessionQueueMessage,
  unqueueMessage: sessionQueueRemove,
  // Lets a call that lost its connection wait for the socket instead of failing at once.
  waitUntilConnected: () => apiSocket.waitUntilConnected(),
});

const send = (id: string) => dispatch.queue(sessionId, composed(id));
const steer = (id: string) => dispatch.steer(sessionId, composed(id));

/** The machine carries this out, and the connection ends before its answer. */
const cutOff = <Outcome>(method: string, act: () => Promise<Outcome>): Promise<Outcome> => {
  // Must be set before `act` starts, or the call could pass uncut. There is room for one name
  // only, so cuts have to follow one another.
  loseAnswerTo = method;
  return act();
};

/**
 * Forgotten submissions are left out, so an empty list means that nothing is outstanding.
 */
const submissions = () =>
  (storage.getState().sessionSubmissions.get(sessionId) ?? [])
    .filter(({ state }) => state !== 'forgotten')
    .map(({ id, state }) => `${id} ${state}`);

/** What the app shows of the user's messages. */
const written = () =>
  (storage.getState().sessionMessages.get(sessionId)?.messages ?? []).flatMap(({ kind, realID, meta }) =>
    kind === 'user-text' ? [[realID, meta?.deliveryState].filter(Boolean).join(' ')] : [],
  );

test('whatever happens on the way, every message is in the transcript exactly once', {
  timeout: 30_000,
}, async () => {
  await send('take long');
  await vi.waitFor(() => expect(written()).toEqual(['take long']));
  // The store now counts a turn as running, so the messages that follow are expected to wait in
  // the queue.
  storage.getState().applySessionActivity(sessionId, { kind: 'turn-start', at: Date.now() });

  // The four are sent without waiting for one another, yet the queue must keep the order of the
  // calls.
  await Promise.all(['queued', 'withdrawn', 'steered', 'edited'].map(send));
  expect(submissions()).toEqual(['queued queued', 'withdrawn queued', 'steered queued', 'edited queued']);
  expect(await dispatch.withdraw(sessionId, 'withdrawn')).toMatchObject({ id: 'withdrawn' });
  // The message leaves the queue and is steered under the same id, so it must show up once and not
  // also as queued.
  expect(await dispatch.withdraw(sessionId, 'steered', { toSteer: true })).toMatchObject({ id: 'steered' });
  await steer('steered');

  // Three answers get lost in turn: to a removal, a steer and an addition. The withdrawal must
  // still hand back the message, and the repeated steer and addition must not create a second
  // copy.
  const edited = await cutOff('queue-remove', () => dispatch.withdraw(sessionId, 'edited'));
  expect(edited).toMatchObject({ id: 'edited' });
  await cutOff('send-message-local', () => steer('cut off'));
  await cutOff('queue-message', () => send('cut off too'));
  await vi.waitFor(() => expect(submissions()).toEqual(['queued queued', 'cut off too queued']), RECONNECTED);
  // `written` appends a delivery state where there is one, so bare ids also show that no message
  // is marked as failed.
  expect(written()).toEqual(['take long', 'steered', 'cut off']);

  // The two steered messages come before the two queued ones, although 'queued' was sent earlier
  // than both.
  const all = ['take long', 'steered', 'cut off', 'queued', 'cut off too'];
  await machineClock.until(() => written().length === all.length);
  expect(written()).toEqual(all);
  // Another read finds the queue without the last two messages, and the transcript then settles
  // them as arrived.
  outbox.invalidatePendingQueue(sessionId);
  await vi.waitFor(() => expect(submissions()).toEqual([]));
  const rows = await readRows({ limit: 200 });
  // The machine's rows come newest first, hence the `reverse`. Comparing the whole list would
  // reveal a duplicate as well as a loss.
  expect(rows.flatMap(({ id, role }) => (role === 'user' ? id : [])).reverse()).toEqual(all);
});
