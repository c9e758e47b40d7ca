import { beforeEach, expect, test, vi } from 'vitest';
import { refusalOf } from '@/utils/refusalOf';
import { isUnansweredChange, UnansweredChange } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { noteAccountChange } from '../server/captureAccount';
import { sessionVisibilityGuard } from '../session/visibilityGuard';
import { loadSessionDrafts } from '../settings/persistence';
import { storage } from '../store/storage';
import { sessionRow, textRecord } from '../store/testRecords.fixture';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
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
  // Forgets the lost answers of other tests.
  noteAccountChange();
  askMachine.mockReset();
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
  storage.getState().applySessionActivity('a', { kind: 'turn-start', at: Date.now() });
  askSession.mockRejectedValue(new UnansweredChange('operation has timed out'));
  askMachine.mockResolvedValue({ success: true, session: sessionRow() });
  const outcome = operation('a').then(refusalOf, (error: unknown) => error);
  await vi.runAllTimersAsync();
  expect(isUnansweredChange(await outcome)).toBe(true);
  expect(askMachine.mock.calls.every(([, method]) => method === 'get-session')).toBe(true);
  expect(askSession).toHaveBeenCalledTimes(1);
  vi.useRealTimers();
});

test('a stop counts as done once the turn has ended, and a compaction once the transcript shows it', async () => {
  const { applySessionActivity, upsertSessionMessages } = storage.getState();
  const compactedAt = (createdAt: number): NormalizedMessage => ({
    id: `compaction ${createdAt}`,
    createdAt,
    isSidechain: false,
    role: 'event',
    content: { type: 'message', message: 'Compaction completed' },
  });
  upsertSessionMessages('a', [textRecord(3)]);
  applySessionActivity('a', { kind: 'turn-start', at: Date.now() });
  askSession.mockRejectedValue(new UnansweredChange('operation has timed out'));
  const compaction = sessionCompact('a');
  const stop = sessionAbort('a');
  applySessionActivity('a', { kind: 'turn-end', at: Date.now() });
  // The user's next message.
  applySessionActivity('a', { kind: 'turn-start', at: Date.now() + 1 });
  await stop;
  // An older page.
  upsertSessionMessages('a', [compactedAt(1), textRecord(2)]);
  expect(await Promise.race([compaction, settled()])).toBeUndefined();
  upsertSessionMessages('a', [compactedAt(4)]);
  expect(await compaction).toEqual({ compacted: true });
  expect(askMachine).not.toHaveBeenCalled();
});

test('an agent that has answered a later message is no longer compacting', async () => {
  const { upsertSessionMessages } = storage.getState();
  upsertSessionMessages('a', [textRecord(5)]);
  askSession.mockRejectedValue(new UnansweredChange('operation has timed out'));
  const compaction = sessionCompact('a').catch(isUnansweredChange);
  const question = { role: 'user', content: { type: 'text', text: 'Any plums?' } } as const;
  upsertSessionMessages('a', [{ ...question, id: 'q', createdAt: 6, isSidechain: false }]);
  expect(await Promise.race([compaction, settled()])).toBeUndefined();
  upsertSessionMessages('a', [textRecord(7)]);
  expect(await compaction).toBe(true);
});

test('without a machine to ask, the first failure counts', async () => {
  await expect(sessionAbort('unknown')).rejects.toThrow('asleep');
  await expect(sessionCompact('unknown')).rejects.toThrow('asleep');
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
  expect(deletedHere.has('a')).toBe(false);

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
  expect([storedSession('a')?.connected, storedSession('b')?.connected]).toEqual([false, false]);
  askMachine.mockResolvedValueOnce({ status: 'reconnected' });
  await machineReconnectSession('m', 'a');
  expect(storedSession('a')?.connected).toBe(true);
  askMachine.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({ success: false });
  expect(await machineReconnectSession('m', 'a')).toEqual({ status: 'error' });
  expect(await machineReconnectSession('m', 'a')).toMatchObject({ status: 'error' });
});
