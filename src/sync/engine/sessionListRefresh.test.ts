/*
 * These tests run the real refresh against the real store and fake only the machine's side:
 * `listSessions` answers in place of the RPC, and `finishFirstLoad` is a mock. Much of what is
 * checked depends on what changes between a request and its answer, so several mocks write to the
 * store before they return their rows. What the store holds when a refresh starts therefore counts
 * as known at the request, and what the mock writes as newer. Tests that follow the chosen machine
 * need `settled()` after a store change, because a choice is pinned in a microtask and the lists
 * are fetched asynchronously.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { configureMobileCacheScope } from '../cache/cacheScope';
import { saveSessionListCache } from '../cache/sessionListCache';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import type { IncomingSession, Machine } from '../store/types';
import { addLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { liveEngine } from './liveEngine.fixture';
import { createSessionListRefresh } from './sessionListRefresh';
import { holdExplicitSession } from './sessionPruning';

/** A machine's answer to the request for its sessions. */
const listSessions = vi.fn<(machineId: string) => Promise<IncomingSession[]>>();
const finishFirstLoad = vi.fn();
let refresh: ReturnType<typeof createSessionListRefresh>;

/** A refresh follows the store for as long as the app runs: here, until the end of its test. */
const { subscribe } = storage;
// The store is shared by the tests of this file. A listener left over from an earlier test would
// react to the next one's machines and add its own calls to `listSessions`.
storage.subscribe = (listener) => {
  const end = subscribe(listener);
  onTestFinished(end);
  return end;
};

beforeEach(() => {
  listSessions.mockReset().mockResolvedValue([]);
  finishFirstLoad.mockReset();
  // A rejection of `listSessions` rejects the RPC too, which is how a test makes a machine
  // unreachable.
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(async (machineId) => ({
    success: true,
    sessions: await listSessions(machineId),
  }));
  // Each refresh keeps its own record of shown lists and of whether it follows the choice already,
  // so every test starts with a new one.
  refresh = createSessionListRefresh({ finishFirstLoad }, liveEngine().sync);
});

const machineOf = (id: string): Machine => ({
  id,
  seq: 1,
  createdAt: 1,
  updatedAt: 1,
  active: true,
  activeAt: Date.now(),
  metadata: null,
  metadataVersion: 1,
  hostState: null,
  hostStateVersion: 0,
});
const rowOf = (id: string, change: Partial<IncomingSession> = {}) => sessionRow({ id, ...change });
/**
 * Spread into a row, this replaces the whole metadata, and with it the machine that the session
 * belongs to.
 */
const ofMachine = (machineId: string) => ({ metadata: { path: '/', host: machineId, machineId } });
const state = () => storage.getState();
/**
 * Sorted, so that the order in which rows reached the store doesn't matter.
 */
const sessionIds = () => [...state().sessions.keys()].sort();

test('a session that its machine no longer lists is removed, unless it is open or came after the request', async () => {
  state().applyMachines([machineOf('m')]);
  // Each of these is missing from the answer, and each has one reason to stay: it has ended,
  // belongs to another machine, has a live subscriber, or is held explicitly. Only `gone` has
  // none.
  const kept = [
    rowOf('ended', { active: false }),
    rowOf('elsewhere', ofMachine('n')),
    rowOf('open'),
    rowOf('held'),
  ];
  state().applySessions([rowOf('listed'), rowOf('gone'), ...kept]);
  state().updateSessionDraft('gone', 'half a thought');
  addLiveSubscriber('open');
  const release = holdExplicitSession('held');
  listSessions.mockImplementation(async () => {
    // Written after the refresh took its snapshot of the store. The answer lacks this session, but
    // the snapshot does too, so it isn't pruned.
    state().applySessions([rowOf('born')]);
    return [rowOf('listed')];
  });
  await refresh.sessionsSync.invalidateAndAwait();
  expect(sessionIds()).toEqual(['born', 'elsewhere', 'ended', 'held', 'listed', 'open']);

  release();
  // `born` was in the store before this second request, so it has to be listed now to stay. `held`
  // has lost its protection and goes.
  listSessions.mockResolvedValue([rowOf('listed'), rowOf('born')]);
  await refresh.sessionsSync.invalidateAndAwait();
  expect(sessionIds()).toEqual(['born', 'elsewhere', 'ended', 'listed', 'open']);

  // It was only archived, on another device.
  state().applySessions([rowOf('gone')]);
  // Pruning forgets the row as an archived one, which leaves the draft for the session's return.
  expect(state().sessions.get('gone')?.draft).toBe('half a thought');
});

test('a machine that cannot be reached keeps its sessions, and without any machine the first load finishes', async () => {
  // No machine means no lists, and a race between no promises would never settle. The refresh
  // skips the race, so the first load still finishes.
  await refresh.sessionsSync.invalidateAndAwait();
  expect(finishFirstLoad).toHaveBeenCalledExactlyOnceWith('sessionsSync');
  state().applyMachines([machineOf('m')]);
  state().applySessions([rowOf('a')]);
  // The failure is caught for each machine, before anything is applied or pruned. That is why the
  // awaited refresh resolves and `a` stays.
  listSessions.mockRejectedValue(new Error('away'));
  await refresh.sessionsSync.invalidateAndAwait();
  expect(sessionIds()).toEqual(['a']);
  expect(state().sessionsSyncing).toBe(false);
});

test('a list yields to updates that came after the request, but not to versions that the machine no longer counts', async () => {
  // The request's name carries the version, so a match proves that the state and its number were
  // kept together.
  const asking = (agentStateVersion: number) =>
    rowOf('a', {
      agentStateVersion,
      agentState: { requests: { [`r${agentStateVersion}`]: { tool: 'Bash' } } },
    });
  state().applyMachines([machineOf('m')]);
  state().applySessions([asking(6)]);
  listSessions.mockImplementation(async () => {
    // The store held 6 at the request and holds 7 at the answer. The listed 6 is thus merely late,
    // and 7 stays.
    state().applySessions([asking(7)]);
    return [asking(6)];
  });
  await refresh.sessionsSync.invalidateAndAwait();
  expect(state().sessions.get('a')).toMatchObject(asking(7));

  // Now 7 was held before the request and hasn't changed since. A listed 1 can't be late then: the
  // machine has begun to count anew, and its row wins.
  listSessions.mockResolvedValue([asking(1)]);
  await refresh.sessionsSync.invalidateAndAwait();
  expect(state().sessions.get('a')).toMatchObject(asking(1));
});

test.each([
  ['of an older machine, without versions', { agentStateVersion: undefined }],
  ['from before the restart of an agent that counts from 1 again', { agentStateVersion: 9 }],
])('a row %s does not undo what came after the request', async (_name, version) => {
  const asks = { agentState: { requests: { r: { tool: 'Bash' } } } };
  state().applyMachines([machineOf('m')]);
  state().applySessions([rowOf('a', { agentStateVersion: 9 })]);
  listSessions.mockImplementation(async () => {
    // Passing the current sessions as those held at the request lets version 1 replace 9. The
    // answer that follows has no version or a higher one, so comparing numbers alone would wrongly
    // prefer it.
    state().applySessions([rowOf('a', { ...asks, agentStateVersion: 1 })], state().sessions);
    return [rowOf('a', version)];
  });
  await refresh.sessionsSync.invalidateAndAwait();
  expect(state().sessions.get('a')).toMatchObject(asks);

  // Nothing changes during this request, so the same row is now the latest word and clears the
  // agent state.
  listSessions.mockResolvedValue([rowOf('a', version)]);
  await refresh.sessionsSync.invalidateAndAwait();
  expect(state().sessions.get('a')?.agentState).toBeNull();
});

test('a computer that comes back is asked for its sessions, also while the user works with another one', async () => {
  state().applyMachines([machineOf('m'), machineOf('n'), machineOf('unused')]);
  state().applyLocalSettings({ selectedMachineIdFilter: 'm' });
  state().applySessions([rowOf('there', { ...ofMachine('n'), connected: false })]);
  listSessions.mockImplementation(async (id) => (id === 'n' ? [rowOf('there', ofMachine('n'))] : []));
  // `n` is not the chosen machine but has a known session, so it is asked separately. `unused` has
  // none and is left alone.
  for (const id of ['n', 'unused']) refresh.refreshSessionsOfReturned(id);
  await refresh.sessionsSync.invalidateAndAwait();
  // As sets, since neither the order of the two machines nor a repeated request matters here.
  expect(new Set(listSessions.mock.calls.flat())).toEqual(new Set(['n', 'm']));
  expect(state().sessions.get('there')?.presence).toBe('online');
});

test('the chosen computer is asked once when it comes back, although another one stood in for it', async () => {
  const [m, n] = [machineOf('m'), machineOf('n')];
  state().applyMachines([m, n]);
  state().applyLocalSettings({ selectedMachineIdFilter: 'm' });
  // The first machine followed is `m`. Its list is left to the start's own refresh, so the calls
  // begin with `n`, which stands in once `m` is inactive.
  refresh.showSessionLists();
  state().applyMachines([{ ...m, active: false }]);
  await settled();
  expect(listSessions.mock.calls).toEqual([['n']]);

  // This change makes the follower ask `m`, and the next two lines ask again through
  // `sessionsSync`. All of it falls within one turn, before the timer that clears the shared
  // requests, so one call is expected.
  state().applyMachines([m]);
  refresh.refreshSessionsOfReturned('m');
  await refresh.sessionsSync.invalidateAndAwait();
  expect(listSessions.mock.calls).toEqual([['n'], ['m']]);
});

test('cached lists show at once, and never replace newer rows', async () => {
  configureMobileCacheScope('https://one.example', 'ada');
  saveSessionListCache('m', [rowOf('a', { seq: 1 }), rowOf('b')]);
  // `a` is in the store before the cache is read, so its cached row with `seq` 1 is dropped and
  // only `b` is added.
  state().applySessions([rowOf('a', { seq: 5 })]);
  refresh.showSessionLists();
  expect(sessionIds()).toEqual(['a', 'b']);
  expect(state().sessions.get('a')?.seq).toBe(5);
});

test('a mode and an effort chosen last are there at the next start, until the machine reports others', () => {
  configureMobileCacheScope('https://one.example', 'ada');
  const reported = rowOf('a', { permissionMode: 'default', runtimeEffort: 'high' });
  const atNextStart = () => {
    // Emptying the store stands for a restart: `showSessionLists` forgets which lists were shown
    // and reads the cache again.
    storage.setState({ sessions: new Map() });
    refresh.showSessionLists();
    return state().sessions.get('a');
  };
  // The list was requested a second before the choices below, so it can't know of them, even when
  // it is saved after them.
  const requestedAt = Date.now() - 1_000;
  saveSessionListCache('m', [reported], requestedAt);
  state().applySessions([reported]);
  state().updateSessionPermissionMode('a', 'plan');
  state().updateSessionRuntimeEffort('a', 'default');
  const chosen = { permissionMode: 'plan', runtimeEffort: 'default' };
  expect(atNextStart()).toMatchObject(chosen);
  saveSessionListCache('m', [reported], requestedAt);
  expect(atNextStart()).toMatchObject(chosen);

  state().applySessions([reported]);
  // Moves only the date, as fake timers are not in use. The list saved next is then later than the
  // choices and ends them.
  vi.setSystemTime(Date.now() + 1_000);
  saveSessionListCache('m', [reported]);
  expect([state().sessions.get('a'), atNextStart()]).toMatchObject([reported, reported]);
  vi.useRealTimers();
});

test('the chosen machine is followed, and another one chosen only when it is really gone', async () => {
  const chosen = () => state().localSettings.selectedMachineIdFilter;
  state().applyLocalSettings({ selectedMachineIdFilter: 'remote' });
  refresh.showSessionLists();
  // Until the data is ready, a missing choice may still turn up. `here` is followed meanwhile, but
  // not pinned.
  state().applyMachines([machineOf('here')]);
  await settled();
  expect(chosen()).toBe('remote');

  state().applyMachines([machineOf('remote')]);
  state().applyReady();
  await settled();
  expect(chosen()).toBe('remote');
  expect(listSessions).toHaveBeenLastCalledWith('remote');

  // With `true` the given machines replace the known ones, so `remote` is gone. As the data is
  // ready, `here` is pinned.
  state().applyMachines([machineOf('here')], true);
  await settled();
  expect(chosen()).toBe('here');
  expect(listSessions).toHaveBeenLastCalledWith('here');
});
