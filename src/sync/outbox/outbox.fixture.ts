/** An outbox whose engine, machine and clock wait for the test. */
import { manualClock } from '@/utils/manualClock.fixture';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { composeOutboxMessage } from '../submissions/outboxMessage';
import { TranscriptRequestScopes } from '../transcript/loadRules/requestScopes';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import { requestsByHand } from '../transcript/windowSync/requestsByHand.fixture';
import { TranscriptCursorRuntime } from '../transcript/windowSync/transcriptCursorRuntime';
import { createOutbox } from './outbox';
import type { WakeAgent } from './sendingOrder';
import type { UserRecord } from './userRecord';

/** Sessions "a" and "b" are in the store. */
export function openOutbox(wake: WakeAgent = async () => null) {
  // The second argument replaces the whole state instead of merging into it, so nothing of an
  // earlier test remains. Both this and the sessions come before createOutbox, whose subscription
  // then sees only what the test does.
  storage.setState(storage.getInitialState(), true);
  storage.getState().applySessions([sessionRow(), sessionRow({ id: 'b' })]);
  const clock = manualClock();
  // Both kinds of request stay open until the test settles them, which lets it act in the middle
  // of a look.
  const loads = requestsByHand<[sessionId: string], void>();
  const details = requestsByHand<[sessionId: string, ids: readonly string[]], NormalizedMessage[]>();
  const reloads: string[] = [];
  const members = {
    transcriptScopes: new TranscriptRequestScopes(),
    transcriptCursor: new TranscriptCursorRuntime({
      // No look gets as far as this cursor, because residentTailContinuable below already says no.
      pullDelta: async () => ({ rev: null, reset: false }),
      pullPage: async () => ({ rev: null }),
      isOpen: () => false,
      supported: () => false,
    }),
    getCredentials: () => null,
    // Sends each look through loadVisibleSessionMessages, where the test can hold it.
    residentTailContinuable: () => false,
    // Drops the load's options, so that a waiting request lists the session alone.
    loadVisibleSessionMessages: (sessionId: string) => loads.ask(sessionId),
    loadSessionMessageDetails: details.ask,
    // Only notes the session. A test that wants the reloaded page has to bring it in itself.
    reloadSessionMessages: (sessionId: string) => void reloads.push(sessionId),
  };
  return { ...createOutbox(members, clock, wake), members, clock, loads, details, reloads };
}

export const composed = (id: string, text = id) =>
  composeOutboxMessage({ id, text, images: [], skills: [], goalMode: false, goalBudget: null });

/**
 * Counts on through all tests of a file, so that each stored record is later than the one made
 * before it.
 */
let machineTime = 0;

/** The message as its machine keeps it. */
export const stored = (id: string, text = id): UserRecord => ({
  id,
  createdAt: ++machineTime,
  role: 'user',
  isSidechain: false,
  content: { type: 'text', text },
});

/** The session's messages with what their bubbles say, and its submissions. */
export function shown(sessionId = 'a') {
  const { sessionMessages, sessionSubmissions } = storage.getState();
  // Leaves out what is undefined: a delivered row reads "m", a failed one "m failed too long".
  const words = (parts: (string | undefined)[]) => parts.filter(Boolean).join(' ');
  return {
    rows: (sessionMessages.get(sessionId)?.messages ?? []).map(({ realID, meta }) =>
      words([realID, meta?.deliveryState, meta?.deliveryError]),
    ),
    submissions: (sessionSubmissions.get(sessionId) ?? []).map(({ id, state }) => `${id} ${state}`),
  };
}
