// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import '@/sync/ops/models';
import { HostPluginSchema } from '@/sync/hostPlugins/hostPlugin';
import { connectorsOf } from '@/sync/inbox/connectorsStore';
import { MachineOfflineError } from '@/sync/socket/machineOffline';
import { drawHook } from '@/utils/drawHook.fixture';
import { usePluginSubscription } from './usePluginSubscription';

const PLUGIN = HostPluginSchema.parse({ id: 'claude' });
const ask = vi.spyOn(apiSocket, 'machineRPC');
const count = (name: string) => ask.mock.calls.filter(([, method]) => method === name).length;

beforeEach(() => {
  ask.mockReset();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('models that a new connection does not know yet are requested once more', async () => {
  const subscriptionCompress = { claude: { auto: 'swift', candidates: [] } };
  ask.mockImplementation(async (_machine, method) =>
    method === 'list-profiles' ? { profiles: [], subscriptionCompress } : { loggedIn: true, connected: true },
  );
  const hook = drawHook(() => usePluginSubscription('desk', PLUGIN, 'claude'));
  await act(() => vi.advanceTimersByTimeAsync(5_900));
  expect(hook.now().compression).toMatchObject({ auto: 'swift' });
  expect(count('list-profiles')).toBe(1);
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(count('list-profiles')).toBe(2);
});

test('connecting signs the tool in first, and ends with the result of a test', async () => {
  let isConnected = false;
  ask.mockImplementation(async (_machine, method) => {
    if (method === 'connect-subscription') isConnected = true;
    const status = { loggedIn: isConnected, connected: isConnected };
    return method === 'check-subscription' ? { ...status, success: false, error: 'Vendor away' } : status;
  });
  const hook = drawHook(() => usePluginSubscription('desk', PLUGIN, 'claude'));
  await act(() => vi.advanceTimersByTimeAsync(0));
  ask.mockClear();
  act(() => hook.now().connect());
  await act(() => vi.advanceTimersByTimeAsync(6_000));
  expect(hook.now().status).toMatchObject({ connected: true, error: 'Vendor away' });
  expect(ask.mock.calls.map(([, method]) => method).slice(0, 4)).toEqual([
    'subscription-status',
    'start-host-plugin-auth',
    'connect-subscription',
    'check-subscription',
  ]);
});

test('a sign-out that fails leaves the subscription connected, and says why', async () => {
  ask.mockImplementation(async (_machine, method) => {
    if (method === 'disconnect-subscription') throw new Error('offline');
    return { loggedIn: true, connected: true };
  });
  const hook = drawHook(() => usePluginSubscription('desk', PLUGIN, 'claude'));
  await act(() => vi.advanceTimersByTimeAsync(0));
  act(() => hook.now().disconnect());
  await act(() => vi.advanceTimersByTimeAsync(0));
  expect(hook.now().status).toMatchObject({ connected: true, error: 'offline' });
});

test('a machine that goes away leaves the subscription as it was; the connectors only get a known status', async () => {
  const answer = vi.fn(async () => ({ loggedIn: true, connected: true }));
  ask.mockImplementation(answer);
  const hook = drawHook(() => usePluginSubscription('desk', PLUGIN, 'claude'));
  const test = async () => {
    act(() => hook.now().test());
    await act(() => vi.advanceTimersByTimeAsync(0));
  };
  const isListedConnected = () => connectorsOf('desk')?.subscriptionStatuses.get('claude')?.connected;
  await test();
  answer.mockRejectedValue(new MachineOfflineError('desk', null));
  await test();
  expect(hook.now().status).toMatchObject({ connected: true, error: expect.stringContaining('offline') });
  expect(isListedConnected()).toBe(true);
  answer.mockReset().mockResolvedValue({ loggedIn: false, connected: false });
  act(() => hook.now().disconnect());
  await act(() => vi.advanceTimersByTimeAsync(0));
  expect(isListedConnected()).toBe(false);
});
