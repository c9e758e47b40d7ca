/*
 * Starts sessions and threads against a stubbed machine call and checks what reaches the store or
 * the caller. Answers are queued in the order in which the code asks for them, so a test depends
 * on which calls come first: a remembered model adds a request for the model list before the one
 * that creates the session. The last tests follow the choice of that model, with managed models
 * shown and hidden.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import * as storefrontPolicy from '@/config/storefrontPolicy';
import { apiSocket } from '../apiSocket';
import { forgetLastSelectedModelId, saveLastSelectedModelId } from '../models/lastSelectedModel';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { invalidateModels } from './modelLists';
import { machineCreateThread, machineSpawnNewSession, resolveStoreSafeDefaultModel } from './sessionSpawn';

vi.mock('@/config/storefrontPolicy', { spy: true });

const call = vi.spyOn(apiSocket, 'machineRPC');
const storedSession = (id: string) => storage.getState().sessions.get(id);

// The remembered model and the model list outlive a test. A model left over for "m" would add a
// list request, which would take the answer meant for the next call.
beforeEach(() => {
  call.mockReset();
  vi.mocked(storefrontPolicy.managedModelsVisible).mockReturnValue(true);
  forgetLastSelectedModelId('m');
  invalidateModels('m');
});

const listOf = (...ids: string[]) => ids.map((id) => ({ id, name: id, chat: { model: id } }));

test('a new session is listed at once, and stays active when its machine still reports it as inactive', async () => {
  const row = { ...sessionRow({ id: 'b', active: false, activeAt: 1 }), lastReplyTurnId: 't' };
  let answerSession: (answer: unknown) => void = () => {};
  saveLastSelectedModelId('m', 'last');
  // In order: the model list, the spawn, and the look-up of the new session, which stays pending
  // so that the seeded session can be checked first.
  call
    .mockResolvedValueOnce({ profiles: listOf('last') })
    .mockResolvedValueOnce({ type: 'success', sessionId: 'b' })
    .mockReturnValueOnce(new Promise((resolve) => (answerSession = resolve)));
  await machineSpawnNewSession({ machineId: 'm', directory: '/beds', token: undefined });
  expect(call.mock.calls[1]).toEqual([
    'm',
    'spawn-pellu-session',
    { type: 'spawn-in-directory', directory: '/beds', approvedNewDirectoryCreation: false, modelId: 'last' },
  ]);
  const metadata = { path: '/beds', host: 'local-shell', machineId: 'm', vendor: 'norvo', modelId: 'last' };
  expect(storedSession('b')).toMatchObject({ active: true, metadata });

  const spawnedAt = storedSession('b')?.activeAt;
  // The row has `active` false and `activeAt` 1, but a session stored as active stays so and the
  // latest time wins. The spawn doesn't wait for this look-up, hence the polling.
  answerSession({ success: true, session: row });
  await vi.waitFor(() => expect(storedSession('b')?.lastReplyTurnId).toBe('t'));
  expect(storedSession('b')).toMatchObject({ active: true, activeAt: spawnedAt });
});

test('a session that goes on in place keeps its vendor and what the store knows of it', async () => {
  const metadata = { path: '/old', host: 'desk', machineId: 'm', vendor: 'other', name: 'Beds' };
  storage.getState().applySessions([sessionRow({ id: 'c', connected: false, metadata, unread: true })]);
  // No model is remembered for "n", so the first answer goes to the spawn. The failed look-up then
  // leaves the session as it was seeded.
  call.mockResolvedValueOnce({ type: 'success', sessionId: 'c' }).mockRejectedValueOnce(new Error('offline'));
  await machineSpawnNewSession({ machineId: 'n', directory: '/new' });
  // The path stays "/old", as stored metadata wins over the requested folder. The machine is
  // replaced, and the missing flavor is taken from the vendor.
  expect(storedSession('c')).toMatchObject({
    presence: 'online',
    unread: true,
    metadata: { ...metadata, machineId: 'n', flavor: 'other' },
  });
});

test.each([
  ['no session', { type: 'success' }, { type: 'success' }],
  [
    'a question',
    { type: 'requestToApproveDirectoryCreation' },
    { type: 'requestToApproveDirectoryCreation' },
  ],
  ['no sense', null, { type: 'error' }],
  ['a failure', new Error('offline'), { type: 'error', errorMessage: 'offline' }],
])('an answer with %s adds no session', async (_, answer, result) => {
  const before = storage.getState().sessions;
  if (answer instanceof Error) call.mockRejectedValue(answer);
  else call.mockResolvedValue(answer);
  expect(await machineSpawnNewSession({ machineId: 'm', directory: '/x' })).toEqual(result);
  expect(storage.getState().sessions).toBe(before);
});

test('only a default model that cannot be used is reported to the user as a failure', async () => {
  const refusal = { kind: 'defaultModelInvalid', profileId: 'p', reason: 'notSignedIn' };
  call.mockResolvedValueOnce({ success: false, error: refusal });
  await expect(machineCreateThread('m', {})).rejects.toMatchObject({
    name: 'DefaultModelInvalidSessionError',
    detail: { profileId: 'p' },
  });
  call.mockResolvedValueOnce({ success: false, error: 'full' }).mockRejectedValueOnce(new Error('offline'));
  expect(await machineCreateThread('m', {})).toBeNull();
  expect(await machineCreateThread('m', {})).toBeNull();
});

test('a new session is given the model that was used last only while its machine lists it', async () => {
  expect(await resolveStoreSafeDefaultModel('m')).toBeUndefined();
  expect(call).not.toHaveBeenCalled();

  saveLastSelectedModelId('m', 'last');
  call.mockResolvedValueOnce({ profiles: listOf('first') });
  expect(await resolveStoreSafeDefaultModel('m')).toBeUndefined();

  vi.useFakeTimers();
  invalidateModels('m');
  // This request never settles. After 3,000 ms the check gives up and the remembered model is
  // kept, as nothing says that it is gone.
  call.mockReturnValueOnce(new Promise(() => {}));
  const chosen = resolveStoreSafeDefaultModel('m');
  await vi.advanceTimersByTimeAsync(3_000);
  expect(await chosen).toBe('last');
  await vi.runAllTimersAsync();
  vi.useRealTimers();
});

// Of the remembered "last" and the default, the first that is listed wins, then the first listed
// model: with "first" and "second" listed and "gone" as the default, that is "first". An empty
// list leaves "last".
test.each([
  ['the last one', ['first', 'last'], 'first', 'last'],
  ["the machine's default", ['first', 'second'], 'second', 'second'],
  ['the first one', ['first', 'second'], 'gone', 'first'],
  ['what there is', [], '', 'last'],
])(
  'where managed models are hidden, a new session gets %s that is listed',
  async (_, ids, defaultProfileId, expected) => {
    vi.mocked(storefrontPolicy.managedModelsVisible).mockReturnValue(false);
    saveLastSelectedModelId('m', 'last');
    call.mockResolvedValueOnce({ profiles: listOf(...ids), defaultProfileId });
    expect(await resolveStoreSafeDefaultModel('m')).toBe(expected);
    // Another vendor gets no model, and no list is asked for.
    expect(await resolveStoreSafeDefaultModel('m', 'other')).toBeUndefined();
    invalidateModels('m');
    call.mockRejectedValueOnce(new Error('offline'));
    expect(await resolveStoreSafeDefaultModel('m')).toBe('last');
  },
);
