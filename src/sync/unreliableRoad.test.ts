/**
 * Three hundred messages over a connection on which everything goes wrong that can: each must be in its transcript once and in
 * order, on the machine and on the screen.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { AuthTokensSchema, credentialsFromAuthResponse } from '@/auth/credentials';
import { TokenStorage } from '@/auth/tokenStorage';
import { startMachineOn } from '../../local-platform/machine/machine';
import { TestClock } from '../../local-platform/machine/testMachine';
import type { FaultCommand } from '../../local-platform/server/faults';
import { type LocalPlatform, startPlatform } from '../../local-platform/server/platform';
import { apiSocket } from './apiSocket';
import { askMachine } from './ops/envelope';
import { machineCreateThread } from './ops/sessionSpawn';
import { messageDispatch } from './outbox/messageDispatch';
import { setServerUrl } from './server/serverConfig';
import { storage } from './store/storage';
import { composeOutboxMessage } from './submissions/outboxMessage';
import { sync, syncCreate } from './sync';
import { addLiveSubscriber } from './transcript/loadRules/liveSubscription';

const SESSIONS = 6;
const MESSAGES_EACH = 50;
const TIMEOUT_MS = 120_000;

/** Caused in turn, one after every few messages. */
const FAULTS: FaultCommand[] = [
  { drop: 'network' },
  { pushes: { delayMs: 40, repeat: true, reverse: true } },
  { expireTokens: true, drop: 'server' },
  { answer: { to: 'queue-message', times: 2, delayMs: 200 } },
  { refuseTokens: 1, drop: 'network' },
  { machineCondition: { clockOffsetMs: -15_000 } },
  { restart: true },
  { answer: { to: 'queue-message', error: 'Not now' } },
  { pushes: { delayMs: 120, repeat: true, reverse: false }, drop: 'network' },
];
/**
 * Three hundred messages at one fault per twelve make 25 faults. The count is divisible by twelve
 * for the first time at 12, so the list is entered at index 1, and index 0 has its turn at message
 * 108.
 */
const MESSAGES_PER_FAULT = 12;

/**
 * The machine gets this clock instead of the system's. The test drives it through `until` while
 * messages are being written and checked.
 */
const machineClock = new TestClock();
let platform: LocalPlatform;
let folder: string;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'unreliable-'));
  // The clock comes after the spread, so it wins over one that the platform's options may bring
  // along.
  platform = await startPlatform({ folder }, (options) =>
    startMachineOn({ ...options, clock: machineClock }),
  );
  setServerUrl(platform.url);
  const response = await fetch(`${platform.url}/v1/auth/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(platform.account),
  });
  const credentials = credentialsFromAuthResponse(AuthTokensSchema.parse(await response.json()));
  await TokenStorage.setCredentials(credentials);
  await syncCreate(credentials);
});

afterAll(async () => {
  // The app lets go of its socket before the platform closes, and the folder goes last because the
  // platform was started on it.
  apiSocket.disconnect();
  await platform.close();
  await rm(folder, { recursive: true, force: true, maxRetries: 10 });
});

/**
 * Undefined when the session has no submissions or none with this id, which the test reads as
 * "forgotten".
 */
const stateOf = (sessionId: string, id: string) =>
  storage
    .getState()
    .sessionSubmissions.get(sessionId)
    ?.find((submission) => submission.id === id)?.state;

/**
 * A message with a delivery state reads "id state", one without it just "id". Comparing with the
 * bare ids therefore also fails on a message that still carries a state.
 */
const shown = (sessionId: string) =>
  (storage.getState().sessionMessages.get(sessionId)?.messages ?? []).flatMap(({ kind, realID, meta }) =>
    kind === 'user-text' ? [[realID, meta?.deliveryState].filter(Boolean).join(' ')] : [],
  );

/** As the composer does it; a person presses "send again" at a message that failed. */
async function write(sessionId: string, id: string): Promise<void> {
  // Composed once, outside the loop, so that each new attempt carries the same id and a repeated
  // message can be told from a new one.
  const message = composeOutboxMessage({
    id,
    text: 'hello fast',
    images: [],
    skills: [],
    goalMode: false,
    goalBudget: null,
  });
  // There is no limit on attempts. A message that is refused for good ends in the test's timeout.
  for (;;) {
    try {
      await messageDispatch.queue(sessionId, message);
      return;
    } catch {
      // Refused: the machine doesn't have it.
    }
  }
}

test(
  'every message arrives once and in order, and none is left on its way',
  async () => {
    const sessionIds: string[] = [];
    for (let number = 0; number < SESSIONS; number++) {
      const thread = await machineCreateThread(platform.machine.id, {});
      if (!thread) throw new Error('The machine made no thread');
      storage.getState().applySessions([thread]);
      addLiveSubscriber(thread.id);
      sessionIds.push(thread.id);
    }

    let isOver = false;
    // Not awaited here, since it has to run beside the writers. It is awaited at the very end,
    // once `isOver` is true.
    const agents = machineClock.until(() => isOver);
    let written = 0;
    // The sessions write at the same time, but each waits for one message to be queued before it
    // writes the next. That fixes the order expected below.
    await Promise.all(
      sessionIds.map(async (sessionId) => {
        for (let number = 0; number < MESSAGES_EACH; number++) {
          // All writers share this count. Nothing is awaited between raising it and choosing the
          // fault, so no two of them cause the same one.
          if (++written % MESSAGES_PER_FAULT === 0) {
            const fault = FAULTS[(written / MESSAGES_PER_FAULT) % FAULTS.length];
            if (fault) await platform.faults.cause(fault);
          }
          await write(sessionId, `${sessionId} ${number}`);
        }
      }),
    );
    await platform.faults.clear();

    for (const sessionId of sessionIds) {
      const ids = Array.from({ length: MESSAGES_EACH }, (_, number) => `${sessionId} ${number}`);
      await vi.waitFor(
        async () => {
          sync.invalidatePendingQueue(sessionId);
          expect(ids.map((id) => stateOf(sessionId, id) ?? 'forgotten')).toEqual(ids.map(() => 'forgotten'));
        },
        { timeout: 30_000, interval: 200 },
      );
      const { messages } = await askMachine(platform.machine.id, 'get-session-messages', {
        sessionId,
        limit: 1000,
      });
      const rows: { id: string; role: string }[] = Array.isArray(messages) ? messages : [];
      // The rows are expected newest first, hence the reversal. A message that is missing, doubled
      // or out of place makes the lists differ.
      expect(rows.flatMap(({ id, role }) => (role === 'user' ? id : [])).reverse()).toEqual(ids);
      // The screen may hold only the end of the transcript, so it is compared with as many of the
      // last ids. With nothing shown, `slice(-0)` gives all fifty, and the wait goes on.
      await vi.waitFor(() => expect(shown(sessionId)).toEqual(ids.slice(-shown(sessionId).length)), {
        timeout: 10_000,
      });
      expect(shown(sessionId).length).toBeGreaterThan(20);
    }
    isOver = true;
    await agents;
  },
  TIMEOUT_MS,
);
