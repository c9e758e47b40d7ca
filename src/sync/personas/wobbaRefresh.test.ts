import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureMobileCacheScope, resetMobileCacheScope } from '../cache/cacheScope';
import { publishAppEvent } from '../machines/appEvents';
import { POLL_RETRY_MS } from '../machines/machinePoll';
import { storage } from '../store/storage';
import { connectMachines, ROOT, resetStores, storeSessions, thread, XENA } from './personas.fixture';
import { subscribeWobbas, subscribeWobbaThreads } from './wobbaPolls';
import { openWobba, refreshWobbas, refreshWobbaThreads } from './wobbaRefresh';
import { useWobbaStore, WOBBA_LIST } from './wobbaStore';

const machine = vi.hoisted(() => ({
  machineWobbaList: vi.fn(),
  machineWobbaOpen: vi.fn(),
  machineWobbaThreads: vi.fn(),
}));
vi.mock('../ops/wobbas', async (original) => ({ ...(await original<object>()), ...machine }));

const choose = (id: string) => storage.getState().applyLocalSettings({ selectedMachineIdFilter: id });
const storedIds = () => useWobbaStore.getState().wobbas.map(({ id }) => id);

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  machine.machineWobbaList.mockResolvedValue([ROOT, XENA]);
  machine.machineWobbaThreads.mockImplementation(async () => ({
    threads: [thread('task')],
    touchedWorkspaces: [],
  }));
  resetStores();
  connectMachines();
});
afterEach(() => vi.useRealTimers());

test('callers share one request, and a fresh list is reused until the machine reports a change', async () => {
  await Promise.all([refreshWobbas('m'), refreshWobbas('m')]);
  vi.advanceTimersByTime(10_000);
  expect(await refreshWobbas('m', { fresh: true })).toEqual([ROOT, XENA]);
  expect(machine.machineWobbaList).toHaveBeenCalledTimes(1);

  publishAppEvent('norvo:wobba-updated', {});
  machine.machineWobbaList.mockRejectedValueOnce(new Error('away'));
  await expect(refreshWobbas('m', { fresh: true })).rejects.toThrow('away');
  await refreshWobbas('m', { fresh: true });
  expect(machine.machineWobbaList).toHaveBeenCalledTimes(3);
});

test('a list that was requested before a change does not undo it', async () => {
  machine.machineWobbaList.mockResolvedValueOnce([ROOT]);
  const refreshed = refreshWobbas('m');
  publishAppEvent('norvo:wobba-updated', {});
  await Promise.all([refreshed, refreshWobbas('m')]);
  expect(storedIds()).toEqual(['root', 'xena']);
});

test('answers of the machine that was left are not stored, and its list is fetched again on the way back', async () => {
  await refreshWobbas('m');
  const late = [refreshWobbas('m'), refreshWobbaThreads('m', 'root')];
  choose('other');
  expect(await late[0]).toEqual([ROOT, XENA]);
  await late[1];
  expect(useWobbaStore.getState()).toMatchObject({
    machineId: 'other',
    wobbas: [],
    threadsByWobba: new Map(),
  });

  choose('m');
  await refreshWobbas('m', { fresh: true });
  expect(storedIds()).toEqual(['root', 'xena']);
});

test('until the machine sends its personas, the stored ones show, with the reason of the last failure', async () => {
  configureMobileCacheScope('https://server.example', 'ann');
  await refreshWobbas('m');
  resetStores();
  connectMachines();
  const failure = () => useWobbaStore.getState().failures.get(WOBBA_LIST);

  const away = new Error('away');
  machine.machineWobbaList.mockRejectedValueOnce(away).mockResolvedValue([ROOT]);
  const leave = subscribeWobbas('m');
  await vi.advanceTimersByTimeAsync(POLL_RETRY_MS - 1);
  expect([storedIds(), failure()]).toEqual([['root', 'xena'], away]);
  await vi.advanceTimersByTimeAsync(1);
  expect([storedIds(), failure()]).toEqual([['root'], undefined]);

  machine.machineWobbaList.mockRejectedValueOnce(away);
  await expect(refreshWobbas('m')).rejects.toBe(away);
  expect(failure()).toBeUndefined();
  leave();
  resetMobileCacheScope();
});

test('opened personas follow the default one, oldest first; removing one also closes its open thread', async () => {
  const young = { ...XENA, id: 'young', createdAt: '2030-02' };
  for (const wobba of [young, { ...XENA, createdAt: '2030-01' }, { ...ROOT, createdAt: '2030-03' }, young]) {
    machine.machineWobbaOpen.mockResolvedValueOnce(wobba);
    await openWobba('m', wobba.id);
  }
  expect(storedIds()).toEqual(['root', 'xena', 'young']);

  const { setOpenThread, removeWobba } = useWobbaStore.getState();
  setOpenThread({ wobbaId: 'xena', threadId: 'task' });
  removeWobba('young');
  expect(useWobbaStore.getState().openThread).not.toBeNull();
  removeWobba('xena');
  expect(useWobbaStore.getState()).toMatchObject({ wobbas: [{ id: 'root' }], openThread: null });
});

test('views share a poller, which batches changes of sessions, notifies only of changes and ends with the last view', async () => {
  const fetchesAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return machine.machineWobbaThreads.mock.calls.length;
  };
  const [leaveFirst, leaveSecond] = [subscribeWobbaThreads('m', 'root'), subscribeWobbaThreads('m', 'root')];
  expect(await fetchesAfter(0)).toBe(1);
  const stored = useWobbaStore.getState();

  storeSessions({ id: 'a' });
  storeSessions({ id: 'b' });
  expect(await fetchesAfter(2_999)).toBe(1);
  expect(await fetchesAfter(1)).toBe(2);
  expect(await fetchesAfter(10_000)).toBe(2);
  storeSessions({ id: 'a', thinking: true, thinkingAt: Date.now() });
  expect(await fetchesAfter(799)).toBe(2);
  expect(await fetchesAfter(1)).toBe(3);

  leaveFirst();
  leaveFirst();
  expect(await fetchesAfter(60_000)).toBe(4);
  expect(useWobbaStore.getState()).toBe(stored);
  leaveSecond();
  storeSessions({ id: 'c' });
  expect(await fetchesAfter(120_000)).toBe(4);
});

test.each([
  { leaves: false, fetches: 2 },
  { leaves: true, fetches: 1 },
])(
  'a tick during a slow fetch becomes one more, unless the view leaves: $leaves',
  async ({ leaves, fetches }) => {
    let fail = (_error: Error) => {};
    machine.machineWobbaThreads.mockReturnValueOnce(
      new Promise((_, reject) => {
        fail = reject;
      }),
    );
    const leave = subscribeWobbaThreads('m', 'root');
    await vi.advanceTimersByTimeAsync(125_000);
    if (leaves) leave();
    fail(new Error('away'));
    await vi.advanceTimersByTimeAsync(10_000);
    expect(machine.machineWobbaThreads).toHaveBeenCalledTimes(fetches);
    leave();
  },
);
