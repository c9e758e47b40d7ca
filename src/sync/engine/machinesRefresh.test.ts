/*
 * Runs the machine refresh against the real store, with the server, the daemon beside the app and
 * the calls to machines replaced by scripted replies. A test sets `answer` and perhaps the local
 * host, awaits refreshMachines and then reads the store, so a later refresh in the same test
 * builds on what the earlier one left there. The calls recorded by the engine show when session
 * lists are asked for again.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { noteTime } from '@/utils/otherClocks';
import { apiSocket } from '../apiSocket';
import { isMachineOnline } from '../machines/machinePresence';
import { resetMachineSnapshotFreshness } from '../machines/machineSnapshotFreshness';
import { storage } from '../store/storage';
import { EphemeralUpdates } from './ephemeralUpdates';
import { createFirstLoads } from './firstLoads';
import { liveEngine } from './liveEngine.fixture';
import { createMachinesRefresh } from './machinesRefresh';
import { signedInContext } from './syncContext.fixture';

const { getLocalHostInfo } = vi.hoisted(() => ({ getLocalHostInfo: vi.fn() }));
vi.mock('../socket/localHost', async (load) => ({ ...(await load<object>()), getLocalHostInfo }));

let answer: () => Response;
let engine: ReturnType<typeof liveEngine>;
let refresh: ReturnType<typeof createMachinesRefresh>;

const HOST = { host: 'desk', platform: 'linux', pelluCliVersion: '1', pelluHomeDir: '/p', homeDir: '/h' };
const row = (id: string, change = {}) => ({
  id,
  seq: 1,
  createdAt: 1,
  updatedAt: 1,
  active: true,
  activeAt: Date.now(),
  metadata: JSON.stringify({ ...HOST, host: id }),
  metadataVersion: 1,
  ...change,
});
const state = () => storage.getState();

beforeEach(() => {
  resetMachineSnapshotFreshness();
  getLocalHostInfo.mockResolvedValue(null);
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(async (_machineId, method) =>
    method === '__rpc.hello' ? { daemon_version: '1', capabilities: [] } : { disk: 'full' },
  );
  engine = liveEngine();
  const firstLoads = createFirstLoads();
  firstLoads.awaitFirstLoads();
  // With the sessions counted as loaded here, the refresh finishing the machines' load is enough
  // for isDataReady in the first test.
  firstLoads.finishFirstLoad('sessionsSync');
  refresh = createMachinesRefresh({ ...signedInContext(async () => answer()), ...firstLoads }, engine.sync);
});

test('the machines of the account join this one, and the snapshots of reachable ones are fetched', async () => {
  getLocalHostInfo.mockResolvedValue({ ...HOST, machineId: 'here' });
  answer = () =>
    Response.json([row('here'), row('there'), row('off', { active: false }), { id: 'of another form' }]);
  await refresh.refreshMachines();
  await vi.waitFor(() => expect(state().machineSnapshots.size).toBe(2));

  expect([...state().machines.keys()]).toEqual(['here', 'there', 'off']);
  // The daemon's host `desk` wins over the server's `here`. As the row brings no displayName, the
  // host serves as the name too.
  expect(state().machines.get('here')?.metadata).toMatchObject({ host: 'desk', displayName: 'desk' });
  expect(state().localMachineId).toBe('here');
  expect([...state().daemonInfoByMachine.keys()]).toEqual(['here', 'there']);
  expect(state().isDataReady).toBe(true);
  expect(engine.takeCalls()).toContain('sessionsSync');

  vi.mocked(apiSocket.machineRPC).mockClear();
  await refresh.refreshMachines();
  // Both reachable machines have a hello and a snapshot by now, and their set is the same, so
  // nothing is fetched again and no session list is invalidated.
  expect(apiSocket.machineRPC).not.toHaveBeenCalled();
  expect(engine.takeCalls()).toEqual([]);

  const returned = vi.spyOn(engine.sync, 'refreshSessionsOfReturned');
  answer = () => Response.json([row('there'), row('off')]);
  await refresh.refreshMachines();
  // `there` was active before, so only `off` counts as returned.
  expect(returned.mock.calls).toEqual([['off']]);
});

test('this computer keeps the name that the user gave it, also before the server has answered', async () => {
  const names: (string | undefined)[] = [];
  onTestFinished(
    storage.subscribe(({ machines }) => names.push(machines.get('here')?.metadata?.displayName)),
  );
  const refreshAs = async (displayName?: string, host = 'desk') => {
    getLocalHostInfo.mockResolvedValue({ ...HOST, host, machineId: 'here' });
    answer = () => Response.json([row('here', { metadata: JSON.stringify({ ...HOST, displayName }) })]);
    names.length = 0;
    await refresh.refreshMachines();
    return [...new Set(names)];
  };
  await refreshAs('Studio');
  expect(await refreshAs('Studio')).toEqual(['Studio']);
  // The first refresh without a given name may still show `Studio` until the server answers, so
  // only the next one is checked.
  await refreshAs();
  expect(await refreshAs()).toEqual(['desk']);
  // The stored displayName `desk` equals the stored host `desk`, so it doesn't count as given by
  // the user, and the new host `laptop` replaces it.
  expect(await refreshAs(undefined, 'laptop')).toEqual(['laptop']);
});

test('a machine that goes away while the list loads is shown as gone, also if it was unknown', async () => {
  const { handleEphemeralUpdate } = new EphemeralUpdates(engine.sync);
  answer = () => {
    const list = Response.json([row('laptop'), row('desk')]);
    // Arrives after the list was made but before it is returned: the row says active, and the
    // pushed change must override it.
    handleEphemeralUpdate({ type: 'machine-activity', id: 'laptop', active: false, activeAt: Date.now() });
    return list;
  };
  await refresh.refreshMachines();
  expect([...state().machines.values()].filter(({ active }) => active).map(({ id }) => id)).toEqual(['desk']);
});

test('this computer is online, however far the clock of the server is ahead', async () => {
  getLocalHostInfo.mockResolvedValue({ ...HOST, machineId: 'here' });
  const sentAt = Date.now() + 600_000;
  // The noted server time outlives the test, so it is set back to the real one for the tests that
  // follow.
  onTestFinished(() => noteTime('server', Date.now()));
  answer = () =>
    Response.json([row('here', { activeAt: sentAt })], { headers: { Date: new Date(sentAt).toUTCString() } });
  await refresh.refreshMachines();
  expect([...state().machines.values()].map((machine) => isMachineOnline(machine))).toEqual([true]);
});

test('a failing server removes no machine, and the request is repeated', async () => {
  const answers = [Response.json([row('there')]), new Response('', { status: 502 }), Response.json([])];
  answer = () => answers.shift() ?? Response.error();
  await refresh.refreshMachines();
  // The fake timers must be in place before the 502, since the repeat waits for a timer. The empty
  // third list then removes `there`, which proves that the repeat took place.
  vi.useFakeTimers();
  await refresh.refreshMachines();
  expect([...state().machines.keys()]).toEqual(['there']);
  await vi.advanceTimersByTimeAsync(1_000);
  vi.useRealTimers();
  expect(state().machines.size).toBe(0);
});
