/*
 * Pushes events with a lower version than the stored session's and answers by hand the requests to
 * the machine that they cause. Until the machine answers, the stored state stays. Its answer is
 * then taken even if the version is lower, since only the machine can tell a late event from a
 * count that started again. `requests` holds the pending calls of machineRPC, so a test decides
 * what happens between an event and its answer.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { liveEngine } from './liveEngine.fixture';

const asking = (id: string) => ({ requests: { [id]: { tool: 'Bash' } } });
const known = { agentState: asking('known'), agentStateVersion: 5, metadataVersion: 5 };
const session = () => storage.getState().sessions.get('a');

let engine: ReturnType<typeof liveEngine>;
let requests: ReturnType<typeof requestsByHand<unknown[], unknown>>;

beforeEach(() => {
  requests = requestsByHand();
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(requests.ask);
  engine = liveEngine();
  engine.addSessions([sessionRow(known)]);
});

async function answer(change: object): Promise<void> {
  // The reply repeats the known row except for `change`, so an empty change means that the machine
  // still has version 5.
  requests.next().answer({ success: true, session: sessionRow({ ...known, ...change }) });
  await settled();
}

/**
 * The default id carries the version, so `r3` in the store shows which push or answer the state
 * came from.
 */
const pushState = (version: number | undefined, id = `r${version}`) =>
  engine.push('update-state', { sid: 'a', agentState: JSON.stringify(asking(id)), expectedVersion: version });

const relayed = (channel: string, payload: object) => ({
  type: 'daemon-notification',
  sourceMachineId: 'm',
  channel: 'local-session-event',
  data: { channel, payload },
});
const text = JSON.stringify(asking('pushed'));
const metadata = { path: '/work', host: 'desk', machineId: 'm', name: 'Pushed' };

test.each<[string, string, object]>([
  ['a state by the socket', 'update-state', { sid: 'a', agentState: text, expectedVersion: 1 }],
  [
    'metadata by the socket',
    'update-metadata',
    { sid: 'a', metadata: JSON.stringify(metadata), expectedVersion: 1 },
  ],
  [
    'an update of the server’s',
    'update',
    {
      id: 'u',
      seq: 2,
      createdAt: 9,
      body: { t: 'update-session', id: 'a', agentState: { version: 1, value: text } },
    },
  ],
  [
    'a state of another machine’s',
    'ephemeral',
    relayed('local-session:state-update', { sessionId: 'a', agentState: text, version: 1 }),
  ],
  [
    'a row',
    'ephemeral',
    relayed('local-session:session-upsert', {
      session: sessionRow({ agentState: asking('pushed'), agentStateVersion: 1, metadata, updatedAt: 9 }),
    }),
  ],
])('%s with a lower version waits for what the machine says', async (_name, event, payload) => {
  // It was late.
  await engine.push(event, payload);
  expect(session()).toMatchObject(known);
  await answer({});
  expect(session()).toMatchObject(known);

  // The agent has restarted and counts from 1 again.
  await engine.push(event, payload);
  expect(session()).toMatchObject(known);
  const restarted = { agentState: asking('new'), agentStateVersion: 1, metadata, metadataVersion: 1 };
  // Now the machine itself reports version 1, and that replaces 5.
  await answer(restarted);
  expect(session()).toMatchObject(restarted);
  expect(requests.waiting).toEqual([]);
});

test('one answer serves all events that it includes, and a later one is asked about again', async () => {
  for (const version of [1, 2, 3]) await pushState(version);
  // The events for 2 and 3 join the request that 1 started. After the answer with 3, neither is
  // above the stored version, so no second request follows.
  expect(requests.waiting).toHaveLength(1);
  await answer({ agentState: asking('r3'), agentStateVersion: 3 });
  expect(requests.waiting).toEqual([]);

  await pushState(1);
  await pushState(2);
  // The machine may have given this answer before it made version 2. As 2 is above the stored 1,
  // the second event asks once more, and the next answer serves that request.
  await answer({ agentState: asking('r1'), agentStateVersion: 1 });
  await answer({ agentState: asking('r2'), agentStateVersion: 2 });
  expect(session()).toMatchObject({ agentState: asking('r2'), agentStateVersion: 2 });
  expect(requests.waiting).toEqual([]);
});

test('an event that arrives during the request and is newer than the answer stays', async () => {
  await pushState(4);
  // Version 6 is above 5 and applies at once. The answer then carries version 5, for a request
  // older than that change, and must not undo it.
  await pushState(6);
  await answer({});
  expect(session()).toMatchObject({ agentState: asking('r6'), agentStateVersion: 6 });
});

test('a state without a version applies at once', async () => {
  await pushState(undefined, 'unnamed');
  const event = { sessionId: 'a', agentState: text };
  // The push brought no version, so the stored 5 remains beside the new state.
  expect(session()).toMatchObject({ agentState: asking('unnamed'), agentStateVersion: 5 });
  await engine.push('ephemeral', relayed('local-session:state-update', event));
  expect(session()?.agentState).toEqual(asking('pushed'));
  const { agentStateVersion: _none, ...row } = sessionRow({ agentState: asking('row'), updatedAt: 9 });
  await engine.push('ephemeral', relayed('local-session:session-upsert', { session: row }));
  expect(session()?.agentState).toEqual(asking('row'));
});

test('when the machine cannot tell, its list is read again', async () => {
  await pushState(1);
  // Forgets the calls made up to here, so that the one found below comes from the failed request.
  engine.takeCalls();
  requests.next().fail();
  await settled();
  expect(engine.takeCalls()).toEqual(['sessionsSync']);
});
