// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';

/**
 * `vi.mock` is moved above the file's other code, so what its factory uses must be hoisted as
 * well. `close` becomes the resolver of the latest session, with which a test ends it.
 */
const browser = vi.hoisted(() => ({ close: (_outcome: { type: string }) => {} }));
vi.mock('expo-web-browser', () => ({
  WebBrowserResultType: { CANCEL: 'cancel' },
  openAuthSessionAsync: () =>
    new Promise((resolve) => {
      browser.close = resolve;
    }),
}));

/**
 * Fresh modules run their top-level code again, as a restart would; the stored marker has to
 * outlast this.
 */
function startApp() {
  vi.resetModules();
  return import('./signInBrowser.native');
}

test('only the start after a sign-in that was cut off knows of it', async () => {
  const { openSignInBrowser } = await startApp();
  const outcome = openSignInBrowser('https://server.example', 'norvo://auth/callback');
  browser.close({ type: 'cancel' });
  expect(await outcome).toEqual({ type: 'cancel' });
  expect((await startApp()).endedDuringSignIn).toBe(false);

  // This session is never closed, so the marker stays: the next start reports and deletes it, and
  // the one after finds none.
  void openSignInBrowser('https://server.example', 'norvo://auth/callback');
  expect((await startApp()).endedDuringSignIn).toBe(true);
  expect((await startApp()).endedDuringSignIn).toBe(false);
});
