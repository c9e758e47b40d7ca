// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AuthCredentials } from '@/auth/credentials';
import { credentialsOf } from '@/auth/credentials.fixture';
import { manualCalls } from '@/loading/manualCalls.fixture';
import type { BalanceStatus } from '@/sync/api/apiBalance';
import { drawHook } from '@/utils/drawHook.fixture';
import { useBalanceStatus } from './useBalanceStatus';

const auth = vi.hoisted(() => ({ credentials: null as AuthCredentials | null }));
const server = vi.hoisted(() => ({ ask: (): Promise<BalanceStatus> => Promise.reject(new Error()) }));
vi.mock('expo-router', () => ({ useIsFocused: () => true }));
vi.mock('@/auth/AuthContext', () => ({ useAuth: () => auth }));
vi.mock('@/sync/api/apiBalance', () => ({ fetchBalanceStatus: () => server.ask() }));

let requests: ReturnType<typeof manualCalls<[], BalanceStatus>>;

beforeEach(() => {
  vi.useFakeTimers();
  requests = manualCalls();
  server.ask = requests.call;
});
afterEach(() => {
  vi.useRealTimers();
});

const minutes = (count: number) => act(async () => vi.advanceTimersByTime(count * 60_000));

test('a balance belongs to its account, and so does a request for it', async () => {
  auth.credentials = credentialsOf('ada');
  const balance = drawHook(useBalanceStatus);
  const signIn = (credentials: AuthCredentials | null) => {
    auth.credentials = credentials;
    balance.draw(() => useBalanceStatus());
  };
  await requests.answer(0, { balanceYuan: 5 });
  await minutes(1);
  // No second request starts while one is under way.
  await minutes(1);
  signIn(credentialsOf('ada', { accessToken: 'renewed' }));
  expect([requests.calls.length, balance.now().data?.balanceYuan]).toEqual([2, 5]);

  signIn(credentialsOf('bert'));
  expect(balance.now()).toMatchObject({ data: undefined, loading: true });
  expect(requests.calls.length).toBe(3);
  await requests.answer(1, { balanceYuan: 6 });
  expect(balance.now().data).toBeUndefined();
  await requests.answer(2, { balanceYuan: 70 });
  await minutes(1);
  await requests.fail(3, new Error('balance/status: 502'));
  expect(balance.now()).toMatchObject({
    data: { balanceYuan: 70 },
    error: { message: 'balance/status: 502' },
  });

  signIn(null);
  await minutes(3);
  expect(balance.now()).toMatchObject({ data: undefined, error: null, loading: false });
  expect(requests.calls.length).toBe(4);
});
