// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { openWithOs } from '@/platform/openWithOs';
import { apiSocket } from '@/sync/apiSocket';
import { drawHook } from '@/utils/drawHook.fixture';
import { type ConnectorAuthProps, useConnectorAuth } from './useConnectorAuth';

vi.mock('@/platform/openWithOs', () => ({ openWithOs: vi.fn(async () => {}) }));
const machine = vi.spyOn(apiSocket, 'machineRPC');
const CALLBACK = 'http://localhost/auth/callback';

let answers: Record<string, unknown>;
const calls = { onClose: vi.fn(), onAuthChanged: vi.fn(async () => {}), onInterceptOAuthCallback: vi.fn() };

beforeEach(() => {
  vi.clearAllMocks();
  answers = { 'check-host-plugin-auth-status': { success: true, status: 'disconnected' } };
  machine.mockImplementation(async (_machineId, method) => answers[method]);
});

async function open(props: Partial<ConnectorAuthProps> = {}) {
  const target = { pluginId: 'p', name: 'Post', icon: {}, supportsAuthProbe: true };
  const auth = drawHook(() => useConnectorAuth({ machineId: 'm', target, ...calls, ...props }));
  await act(async () => {});
  return auth;
}

test('an answer of the vendor is passed on once, and only a granted one authorizes', async () => {
  const auth = await open();
  const goTo = (url: string) => act(async () => [auth.now().follow(url), auth.now().follow(url)]);
  expect(await goTo(`${CALLBACK}?error=access_denied`)).toEqual([false, false]);
  expect(auth.now()).toMatchObject({ isAuthorized: false, error: 'access_denied' });
  // The user tries again, and agrees.
  await goTo(`${CALLBACK}?code=1`);
  await goTo(`${CALLBACK}?code=2`);
  expect(auth.now()).toMatchObject({ isAuthorized: true, error: '' });
  expect(calls.onInterceptOAuthCallback.mock.calls).toEqual([
    [`${CALLBACK}?error=access_denied`],
    [`${CALLBACK}?code=1`],
  ]);
});

test('the page may open the app of its vendor, but no program', async () => {
  const auth = await open();
  await act(async () => auth.now().follow('file:///C:/run.exe'));
  expect(auth.now().openApp).toBeUndefined();
  expect(openWithOs).not.toHaveBeenCalled();
  await act(async () => auth.now().follow('post://sign-in'));
  expect(openWithOs).toHaveBeenCalledExactlyOnceWith('post://sign-in');
  expect(auth.now().openApp).toBeDefined();
});

test('the machine is asked again at every return, and a sign-in that it started ends in "authorized"', async () => {
  const auth = await open();
  expect(auth.now()).toMatchObject({ isAuthorized: false, isBusy: false });
  answers['check-host-plugin-auth-status'] = { success: true, status: 'unknown', authenticated: true };
  await act(async () => document.dispatchEvent(new Event('visibilitychange')));
  expect(auth.now().isAuthorized).toBe(true);
  expect(calls.onAuthChanged).toHaveBeenCalledTimes(2);
  // A connector that is authorized stays so.
  answers['check-host-plugin-auth-status'] = { success: true, status: 'disconnected' };
  await act(async () => auth.now().refresh());
  expect(auth.now().isAuthorized).toBe(true);
});

test('a sign-in that only an agent can do goes on with it', async () => {
  answers['start-host-plugin-auth'] = { success: false, mode: 'agent', error: 'Not here' };
  const withoutAgent = await open();
  await act(() => withoutAgent.now().launchOnHost());
  expect(withoutAgent.now().error).toBe('Not here');
  answers['check-host-plugin-auth-status'] = { success: false, error: 'Target machine is offline: m-1' };
  await act(async () => withoutAgent.now().refresh());
  expect(withoutAgent.now().error).toBe("Can't reach that computer right now");
  const onContinueWithAgent = vi.fn();
  const auth = await open({ onContinueWithAgent });
  await act(() => auth.now().launchOnHost());
  expect(calls.onClose).toHaveBeenCalledOnce();
  expect(onContinueWithAgent).toHaveBeenCalledOnce();
});
