// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { CREDENTIALS_KEY } from './authScope';
import { credentialsOf } from './credentials.fixture';

const storeCredentials = (userId: string, refreshToken = 'first') =>
  localStorage.setItem(CREDENTIALS_KEY, JSON.stringify(credentialsOf(userId, { refreshToken })));

async function openSignedIn() {
  vi.resetModules();
  localStorage.clear();
  storeCredentials('ada');
  const reloadApp = vi.fn(async () => {});
  (await import('./authPorts')).installAuthPorts({ reloadApp });
  (await import('./otherWindows')).followOtherWindows();
  await (await import('./signInOut')).restoreAccount(credentialsOf('ada'));
  return reloadApp;
}

test.each<[string, () => void, number]>([
  ['a renewal', () => storeCredentials('ada', 'second'), 0],
  ['an expired sign-in', () => localStorage.removeItem(CREDENTIALS_KEY), 1],
  ['a sign-out', () => localStorage.clear(), 1],
  ["another user's sign-in", () => storeCredentials('bob'), 1],
])('a page that missed %s in the back-forward cache catches up', async (_name, change, reloads) => {
  const reloadApp = await openSignedIn();
  dispatchEvent(new Event('pagehide'));
  change();
  dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }));
  expect(reloadApp).toHaveBeenCalledTimes(reloads);
});

test('a window reloads when another one clears the whole storage', async () => {
  const reloadApp = await openSignedIn();
  localStorage.clear();
  dispatchEvent(Object.assign(new Event('storage'), { key: null, oldValue: null, newValue: null }));
  expect(reloadApp).toHaveBeenCalledOnce();
});
