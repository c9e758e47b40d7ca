// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { credentialsOf } from '@/auth/credentials.fixture';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { resetMachineSnapshotFreshness } from '@/sync/machines/machineSnapshotFreshness';
import { storage } from '@/sync/store/storage';
import { drawHook } from '@/utils/drawHook.fixture';
import { useMachineSnapshotRefresh } from './useMachineSnapshotRefresh';
import { useModelQuota } from './useModelQuota';

const outside = vi.hoisted(() => ({
  ask: (_machineId: string): Promise<unknown> => Promise.reject(new Error()),
  balanceYuan: 12.3,
}));
vi.mock('expo-router', () => ({ useIsFocused: () => true }));
vi.mock('@/auth/AuthContext', () => ({ useAuth: () => ({ credentials: credentialsOf('ada') }) }));
vi.mock('@/sync/apiSocket', () => ({ apiSocket: { machineRPC: (id: string) => outside.ask(id) } }));
vi.mock('@/sync/api/apiBalance', () => ({
  fetchBalanceStatus: async () => ({ balanceYuan: outside.balanceYuan }),
}));

let requests: ReturnType<typeof manualCalls<[machineId: string], unknown>>;
const requestCount = () => requests.calls.length;
const snapshotOf = (machineId: string, usedPercent = 40) => ({
  machineId,
  vendorQuota: { wood: { windows: { weekly: { usedPercent } } } },
});

beforeEach(() => {
  requests = manualCalls();
  outside.ask = requests.call;
  storage.setState({ machineSnapshots: new Map() });
  resetMachineSnapshotFreshness();
});

test('a snapshot is requested as soon as a machine is chosen, and only shown for that machine', async () => {
  const machine = drawHook(() => useMachineSnapshotRefresh('a'));
  machine.draw(() => useMachineSnapshotRefresh('b'));
  expect(requestCount()).toBe(2);
  await requests.answer(1, snapshotOf('a'));
  expect(machine.now()).toMatchObject({ snapshot: null, loading: false, error: expect.any(Error) });

  await requests.answer(0, snapshotOf('a'));
  expect(machine.now().snapshot).toBeNull();
  await act(async () => machine.draw(() => useMachineSnapshotRefresh('a')));
  expect([machine.now().snapshot, requestCount()]).toEqual([snapshotOf('a'), 2]);
});

test('a fresh snapshot is only read again by force, an old one by any refresh', async () => {
  storage.getState().applyMachineSnapshot('a', snapshotOf('a'));
  const machine = drawHook(() => useMachineSnapshotRefresh('a'));
  const refresh = (options?: { force: boolean }) => act(async () => void machine.now().refresh(options));
  await refresh({ force: false });
  expect(requestCount()).toBe(0);
  await refresh();
  // A second refresh waits for the same answer.
  await refresh();
  expect(requestCount()).toBe(1);
  await requests.answer(0, snapshotOf('a'));
  resetMachineSnapshotFreshness();
  await refresh({ force: false });
  expect(requestCount()).toBe(2);
  await requests.answer(1, snapshotOf('a'));
});

test('the quotas of a screen of models are those of its machine and of the account', async () => {
  const signedIn = { subscriptions: true, signedIn: true };
  const quota = drawHook(() => useModelQuota('a', signedIn));
  expect(quota.now()).toMatchObject({ vendorQuota: {}, managedBalance: 'Loading balance…' });
  await requests.answer(0, snapshotOf('a', 70));
  expect(quota.now()).toMatchObject({
    vendorQuota: { wood: { windows: { weekly: { usedPercent: 70 } } } },
    managedBalance: 'Balance ¥12.30',
    managedBalanceStatus: { balanceYuan: 12.3 },
  });
  await act(async () => quota.now().retry());
  await requests.answer(1, snapshotOf('a', 71));
  expect(quota.now().vendorQuota?.wood?.windows?.weekly?.usedPercent).toBe(71);

  quota.draw(() => useModelQuota(null, { subscriptions: true, signedIn: false }));
  expect(quota.now()).toMatchObject({ vendorQuota: null, managedBalance: null, managedBalanceStatus: null });
});
