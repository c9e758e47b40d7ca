/*
 * Checks what an update does to a session's row when the row changes or disappears while the
 * update is being decoded. The metadata are held back until a test answers for them, which leaves
 * a gap for changing the store, and the agent state always fails to decode, so each applied update
 * is also a partly unreadable one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Metadata } from '../session/sessionMetadata';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { requestsByHand } from '../transcript/windowSync/requestsByHand.fixture';
import { applyUpdateSession } from './applyUpdateSession';

const metadata: Metadata = { path: '/work', host: 'desk', machineId: 'm', name: 'New name' };
const body = {
  t: 'update-session' as const,
  id: 'a',
  metadata: { version: 2, value: '…' },
  agentState: { version: 7, value: '…' },
};
const session = () => storage.getState().sessions.get('a');

/** Applies an update whose metadata are decoded when the test allows it, and whose agent state is unreadable. */
function applySlowly() {
  const reads = requestsByHand<[version: number, text: string], Metadata | null>();
  const invalidateSessions = vi.fn();
  const outcome = applyUpdateSession(
    body,
    { seq: 9, createdAt: 100 },
    {
      getSession: (id) => storage.getState().sessions.get(id),
      getEncryption: () => ({
        decryptMetadata: reads.ask,
        decryptAgentState: () => Promise.reject(new Error('unreadable')),
      }),
      invalidateSessions,
    },
  );
  return { outcome, reads, invalidateSessions };
}

beforeEach(() => {
  storage.setState(storage.getInitialState(), true);
  storage.getState().applySessions([sessionRow({ agentState: { controlledByUser: true } })]);
});

test('the update is merged into the session as it is by then', async () => {
  const { outcome, reads } = applySlowly();
  // The agent state is read first, so the metadata are asked for only after its failure has been
  // handled.
  await vi.waitFor(() => expect(reads.waiting).toHaveLength(1));
  // This flag is set after the update began. It would be lost if the merge used the row read at
  // the start.
  storage.getState().applySessionUnread('a', true, 'turn');
  reads.next().answer(metadata);
  expect(await outcome).toBe('applied');
  expect(session()).toMatchObject({ metadata, metadataVersion: 2, unread: true, seq: 9, updatedAt: 100 });
  // Version 7 is not taken over along with the unreadable state, so the row keeps the version that
  // belongs to the state it shows.
  expect(session()).toMatchObject({ agentState: { controlledByUser: true }, agentStateVersion: 0 });
});

test('a session that goes meanwhile does not come back, and one that is not known is looked for', async () => {
  const { outcome, reads, invalidateSessions } = applySlowly();
  await vi.waitFor(() => expect(reads.waiting).toHaveLength(1));
  storage.getState().deleteSession('a');
  reads.next().answer(metadata);
  expect(await outcome).toBe('removed-during-decrypt');
  expect(session()).toBeUndefined();
  expect(invalidateSessions).not.toHaveBeenCalled();

  // The session is already deleted here, so the update ends at its first lookup, before decoding,
  // and asks for the sessions to be fetched.
  const late = applySlowly();
  expect(await late.outcome).toBe('unknown-session');
  expect(late.invalidateSessions).toHaveBeenCalledOnce();
});
