/*
 * Feeds raw machine answers through a spied `machineRPC` and checks what the readers make of them.
 * Damaged or missing fields fall back to defaults, while a refusal or an answer without the
 * expected success must surface as an error and not as an empty result. No session is put in the
 * store here, so the machine id is passed in by hand.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { sessionRow } from '../store/testRecords.fixture';
import { LIST_RPC_OMIT } from './listRpcProjection';
import {
  listSessionArtifacts,
  machineGetSession,
  machineGetSessionMessageText,
  machineListSessions,
  machineListSessionsOrThrow,
  machineProbeSession,
  machineSearchSessions,
} from './sessionLists';

const call = vi.spyOn(apiSocket, 'machineRPC');

beforeEach(() => {
  call.mockReset();
});

test.each([
  ['a refusal', { success: false, error: 'starting', sessions: [] }, 'starting'],
  ['an answer without a list', { success: true }, 'list-sessions failed'],
  ['no answer', null, 'list-sessions failed'],
])('%s is not taken for a machine without sessions', async (_, answer, text) => {
  // The same answer serves both calls: the strict one throws, and the other folds that error into
  // an empty list.
  call.mockResolvedValue(answer);
  await expect(machineListSessionsOrThrow('m')).rejects.toThrow(text);
  expect(await machineListSessions('m')).toEqual([]);
});

test('rows of any version become sessions of their machine', async () => {
  const rows = [
    sessionRow({ id: 'whole' }),
    // An older machine sends few fields, and a newer one some in another form.
    { id: 'old' },
    {
      ...sessionRow({ id: 'new' }),
      connected: null,
      seq: 'x1',
      metadata: { path: null, name: 'Beds', tools: 'all', machineId: 'elsewhere' },
      projection: { title: 'Beds', visibility: { archived: true }, openTarget: 1 },
      wobbaId: 'w',
    },
    { seq: 1 },
    null,
  ];
  // The list may come inside an object or as the bare answer; both must read the same.
  call.mockResolvedValueOnce({ success: true, sessions: rows }).mockResolvedValueOnce(rows);
  const sessions = await machineListSessionsOrThrow('m');
  expect(call).toHaveBeenCalledWith('m', 'list-sessions', {}, { omit: LIST_RPC_OMIT['list-sessions'] });
  // Five rows give three sessions, as `{ seq: 1 }` and `null` have no id. In `new`, the unreadable
  // `seq` becomes 0 and the null path `~`, `tools` and `visibility` are dropped, and the unknown
  // `wobbaId` stays.
  expect(sessions).toEqual([
    sessionRow({ id: 'whole' }),
    {
      id: 'old',
      seq: 0,
      createdAt: 0,
      updatedAt: 0,
      active: false,
      activeAt: 0,
      metadata: { path: '~', host: 'm', machineId: 'm' },
      agentState: null,
    },
    {
      ...sessionRow({ id: 'new' }),
      seq: 0,
      metadata: { path: '~', host: 'm', name: 'Beds', machineId: 'elsewhere' },
      projection: { title: 'Beds', openTarget: 1 },
      wobbaId: 'w',
    },
  ]);
  expect(await machineListSessionsOrThrow('m')).toEqual(sessions);
});

test('a session that cannot be asked for is neither there nor gone', async () => {
  call.mockResolvedValue({ success: false, error: 'busy' });
  await expect(machineGetSession('m', 'a')).rejects.toThrow('busy');
  // A rejection need not be an `Error`; a bare string still becomes the reason.
  call.mockRejectedValue('gone away');
  expect(await machineProbeSession('m', 'a')).toEqual({
    kind: 'unknown',
    machineId: 'm',
    reason: 'gone away',
  });
});

test('small reads return what the machine sent, and fail unless it reports success', async () => {
  // Only a literal `true` counts as truncated, so `yes` reads as false.
  call.mockResolvedValueOnce({ success: true, truncated: 'yes' });
  expect(await machineSearchSessions('m', { query: 'x' })).toEqual({
    results: [],
    truncated: false,
    scannedSessions: 0,
  });
  const messages = [{ id: 'other', role: 'user', text: 'hi', createdAt: 1 }];
  // No row has the id `r`, so the first one is taken, and its own id is left out of the result.
  call.mockResolvedValueOnce({ success: true, messages });
  expect(await machineGetSessionMessageText('m', 'a', 'r')).toEqual({
    role: 'user',
    text: 'hi',
    createdAt: 1,
  });

  // The messages are there, but without `success: true` they are not used.
  call.mockResolvedValue({ messages });
  await expect(machineSearchSessions('m', { query: 'x' })).rejects.toThrow('search-sessions failed');
  await expect(machineGetSessionMessageText('m', 'a', 'r')).rejects.toThrow('get-session-messages failed');
  // This one takes no machine id and looks it up from the session, so it fails before any call.
  await expect(listSessionArtifacts('a')).rejects.toThrow('No machineId for session a');
});
