// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { HostPluginSchema } from '@/sync/hostPlugins/hostPlugin';
import { drawHook } from '@/utils/drawHook.fixture';
import { usePluginSubscription } from './usePluginSubscription';

const PLUGIN = HostPluginSchema.parse({ id: 'claude' });
const ask = vi.spyOn(apiSocket, 'machineRPC');
const count = (name: string) => ask.mock.calls.filter(([, method]) => method === name).length;

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('models that a new connection does not know yet are asked for once more', async () => {
  const subscriptionCompress = { claude: { auto: 'swift', candidates: [] } };
  ask.mockImplementation(async (_machine, method) =>
    method === 'list-profiles' ? { subscriptionCompress } : { loggedIn: true, connected: true },
  );
  const hook = drawHook(() => usePluginSubscription('desk', PLUGIN, 'claude'));
  await act(() => vi.advanceTimersByTimeAsync(5_900));
  expect(hook.now().compression).toMatchObject({ auto: 'swift' });
  expect(count('list-profiles')).toBe(1);
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(count('list-profiles')).toBe(2);
});

test('connecting signs the tool in first, and ends with what the test finds', async () => {
  let isConnected = false;
  ask.mockReset().mockImplementation(async (_machine, method) => {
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
  ask.mockReset().mockImplementation(async (_machine, method) => {
    if (method === 'disconnect-subscription') throw new Error('offline');
    return { loggedIn: true, connected: true };
  });
  const hook = drawHook(() => usePluginSubscription('desk', PLUGIN, 'claude'));
  await act(() => vi.advanceTimersByTimeAsync(0));
  act(() => hook.now().disconnect());
  await act(() => vi.advanceTimersByTimeAsync(0));
  expect(hook.now().status).toMatchObject({ connected: true, error: 'offline' });
});
