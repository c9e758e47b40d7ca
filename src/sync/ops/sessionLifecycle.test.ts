/*
 * Runs the lifecycle operations against the real store, with the calls to the machine and to the
 * session's agent replaced by spies. A test sets what either side answers, runs an operation, then
 * reads its outcome, the store, the visibility guard or `deletedHere`. The agent refuses by
 * default, so an operation turns to the machine unless a test says otherwise. Store, guard and
 * `deletedHere` carry over between tests; only the spies and the default row are renewed.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { refusalOf } from '@/utils/refusalOf';
import { isUnansweredChange, UnansweredChange } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { sessionVisibilityGuard } from '../session/visibilityGuard';
import { loadSessionDrafts } from '../settings/persistence';
import { storage } from '../store/storage';
import { sessionRow, textRecord } from '../store/testRecords.fixture';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import { deletedHere } from './deletedHere';
import {
  machineReconnectSession,
  sessionAbort,
  sessionArchive,
  sessionCompact,
  sessionDelete,
  sessionKill,
  sessionUnarchive,
} from './sessionLifecycle';

const askMachine = vi.spyOn(apiSocket, 'machineRPC');
const askSession = vi.spyOn(apiSocket, 'sessionRPC');
const storedSession = (id: string) => storage.getState().sessions.get(id);

beforeEach(() => {
  askMachine.mockReset();
  // A plain error, neither an unanswered change nor a transient socket failure, is what lets the
  // operations go on to the machine.
  askSession.mockReset().mockRejectedValue(new Error('asleep'));
  storage.getState().applySessions([sessionRow()]);
});

test.each([
  ['killed', sessionKill, 'kill-session'],
  ['stopped', sessionAbort, 'close-session'],
  ['compacted', sessionCompact, 'compact-session'],
])('a session that does not answer is %s by its machine', async (_, operation, method) => {
  askMachine.mockResolvedValue({ success: true });
  await operation('a');
  expect(askMachine.mock.lastCall?.slice(0, 3)).toEqual(['m', method, { sessionId: 'a' }]);
});

test.each([
  ['stop', sessionAbort],
  ['compaction', sessionCompact],
  ['end', sessionKill],
])('after a %s whose answer was lost, the machine is not told to do more', async (_, operation) => {
  vi.useFakeTimers();
  askSession.mockRejectedValue(new UnansweredChange('operation has timed out'));
  // An operation may resolve with a failure or reject, and both end here as a value. The handlers
  // are attached before the timers run, so a rejection meanwhile is not reported as unhandled.
  const outcome = operation('a').then(refusalOf, (error: unknown) => error);
  // Compaction checks the transcript every second for 300 seconds before it gives up with the
  // first error.
  await vi.runAllTimersAsync();
  expect(isUnansweredChange(await outcome)).toBe(true);
  expect(askMachine).not.toHaveBeenCalled();
  expect(askSession).toHaveBeenCalledTimes(1);
  vi.useRealTimers();
});

test('a compaction that takes longer than its call is done once the transcript shows it', async () => {
  vi.useFakeTimers();
  const compactedAt = (createdAt: number): NormalizedMessage => ({
    id: `compaction ${createdAt}`,
    createdAt,
    isSidechain: false,
    role: 'event',
    content: { type: 'message', message: 'Compaction completed' },
  });
  const { upsertSessionMessages } = storage.getState();
  // `sessionCompact` notes the time of the newest message before it asks, here 3. A completion at
  // 1 fails `1 > 3` and passes for an earlier one; the one at 4 counts.
  upsertSessionMessages('a', [textRecord(3)]);
  askSession.mockRejectedValue(new UnansweredChange('operation has timed out'));
  const compaction = sessionCompact('a');
  const ended = vi.fn();
  void compaction.then(ended);
  // An older page.
  upsertSessionMessages('a', [compactedAt(1), textRecord(2)]);
  // Far below the limit of 300 seconds, so the promise must still be pending.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ended).not.toHaveBeenCalled();
  upsertSessionMessages('a', [compactedAt(4)]);
  await vi.advanceTimersByTimeAsync(1_000);
  expect(await compaction).toEqual({ compacted: true });
  vi.useRealTimers();
});

test('without a machine to ask, the first failure counts', async () => {
  await expect(sessionAbort('unknown')).rejects.toThrow('asleep');
  await expect(sessionCompact('unknown')).rejects.toThrow('asleep');
  // Kill and delete report a failure as an outcome, where abort and compact throw.
  expect(await sessionKill('unknown')).toEqual({ success: false, message: 'asleep' });
  expect(await sessionDelete('unknown')).toMatchObject({ success: false });
  expect(askMachine).not.toHaveBeenCalled();

  askMachine.mockResolvedValue({ success: false });
  await expect(sessionAbort('a')).rejects.toThrow('Failed to close session');
});

test('a session stays until its machine has agreed', async () => {
  askMachine.mockResolvedValue({ success: false, message: 'busy' });
  expect(await sessionArchive('a')).toEqual({ success: false, message: 'busy' });
  expect(await sessionDelete('a')).toEqual({ success: false, message: 'busy' });
  expect(storedSession('a')).toBeDefined();
  expect(sessionVisibilityGuard.accepts('a')).toBe(true);
  // `sessionDelete` adds the id before it asks the machine, and a refusal takes it out again.
  expect(deletedHere.has('a')).toBe(false);

  // An answer without `success` counts as agreement. The given `m` is used because the store knows
  // no machine for this id.
  askMachine.mockResolvedValue({});
  expect(await sessionDelete('unknown', 'm', { clearDutyBinding: true })).toMatchObject({ success: true });
  expect(askMachine.mock.lastCall?.[2]).toEqual({ sessionId: 'unknown', clearDutyBinding: true });
  expect(sessionVisibilityGuard.accepts('unknown')).toBe(false);
  expect(deletedHere.has('unknown')).toBe(true);
});

test('a draft returns with an archived session, and goes with a deleted one', async () => {
  askMachine.mockResolvedValue({});
  const { applySessions, updateSessionDraft } = storage.getState();
  applySessions([sessionRow({ id: 'c' })]);
  updateSessionDraft('c', 'Plant the beans');
  await sessionArchive('c');
  expect(storedSession('c')).toBeUndefined();

  await sessionUnarchive('c', 'm');
  // Unarchiving puts no row in the store, it only lifts the mark and asks for a refresh, so the
  // test applies the row itself.
  applySessions([sessionRow({ id: 'c' })]);
  expect(storedSession('c')?.draft).toBe('Plant the beans');
  await sessionDelete('c');
  expect(loadSessionDrafts()).toEqual({});
});

test('a session counts as awake once its machine says so', async () => {
  storage
    .getState()
    .applySessions([sessionRow({ connected: false }), sessionRow({ id: 'b', connected: false })]);
  askMachine.mockResolvedValueOnce({ status: 'session_replaced', newSessionId: 'b' });
  await machineReconnectSession('m', 'a');
  // A replacement marks neither row as connected, not even the one named by `newSessionId`.
  expect([storedSession('a')?.connected, storedSession('b')?.connected]).toEqual([false, false]);
  askMachine.mockResolvedValueOnce({ status: 'reconnected' });
  await machineReconnectSession('m', 'a');
  expect(storedSession('a')?.connected).toBe(true);
  askMachine.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({ success: false });
  expect(await machineReconnectSession('m', 'a')).toEqual({ status: 'error' });
  // An answer without a known status is read as `error` but keeps its other fields, hence the
  // looser match.
  expect(await machineReconnectSession('m', 'a')).toMatchObject({ status: 'error' });
});
