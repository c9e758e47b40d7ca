// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { type AuthContextValue, AuthProvider, useAuth } from './AuthContext';
import { installAuthPorts } from './authPorts';
import { credentialsOf, hostAnswerOf } from './credentials.fixture';
import { notifyRequireLogin, notifyTokensRotated } from './hostAuthBridge';
import { TokenStorage } from './tokenStorage';

/**
 * `vi.mock` is moved above the imports, so the object its factory uses has to be hoisted too. The
 * test flips `present` to leave and re-enter the host.
 */
const host = vi.hoisted(() => ({ present: true }));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.present,
  invokeDesktopHost: async () => null,
}));

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

let seen: AuthContextValue;

/**
 * Keeps the context value of the latest render, so `state()` has to be read after `act` has
 * flushed the updates.
 */
function Probe() {
  seen = useAuth();
  return null;
}

const state = () => [
  seen.isAuthenticated,
  seen.isLocalMode,
  seen.hasAppAccess,
  seen.credentials?.accessToken,
];

test('screens follow what the local host says about the sign-in', async () => {
  const engine = vi.fn();
  installAuthPorts({ syncSetLocalModeCredentials: engine });
  const root = createRoot(document.createElement('div'));
  await act(async () =>
    root.render(
      <AuthProvider initialCredentials={credentialsOf('ada')} initialLocalMode>
        <Probe />
      </AuthProvider>,
    ),
  );
  expect(state()).toEqual([true, true, true, 'access-ada']);

  const rotated = credentialsOf('ada', { accessToken: 'new' });
  // An answer without a refresh token is ignored as a whole: the screens keep `access-ada`, and
  // the engine isn't called, which the count at the end confirms.
  await act(() => notifyTokensRotated({ ...hostAnswerOf(rotated), refreshToken: null }));
  expect(state()).toEqual([true, true, true, 'access-ada']);
  await act(() => notifyTokensRotated(hostAnswerOf(rotated)));
  expect(state()).toEqual([true, true, true, 'new']);
  expect(engine).toHaveBeenLastCalledWith(rotated);

  // Outside the desktop host the same notice has no effect, so the session survives it.
  host.present = false;
  await act(() => notifyRequireLogin());
  expect(state()).toEqual([true, true, true, 'new']);
  host.present = true;
  await act(() => notifyRequireLogin());
  expect(state()).toEqual([false, false, false, undefined]);
  expect(engine).toHaveBeenLastCalledWith(null);
  expect(await TokenStorage.getCredentials()).toBeNull();

  await act(async () => root.unmount());
  // Unmounting has ended the subscriptions, so this rotation no longer reaches the engine. Its two
  // calls are the earlier rotation and the null of the sign-out.
  await notifyTokensRotated(hostAnswerOf(rotated));
  expect(engine).toHaveBeenCalledTimes(2);
});

test('the sign-in state is only available inside its provider', async () => {
  // `act` rejects with the render error all the same; the empty handler just keeps React from
  // reporting it as well.
  const root = createRoot(document.createElement('div'), { onUncaughtError: () => {} });
  await expect(act(async () => root.render(<Probe />))).rejects.toThrow(
    'useAuth must be used within an AuthProvider',
  );
});
