import { beforeEach, expect, test, vi } from 'vitest';
import type { AuthPorts } from './authPorts';
import { credentialsOf } from './credentials.fixture';

const host = vi.hoisted(() => ({ call: null as ((name: string) => Promise<unknown>) | null }));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.call !== null,
  invokeDesktopHost: (name: string) => host.call?.(name) ?? Promise.reject(new Error('no host')),
}));

const tokensOf = (userId: string) => ({
  accessToken: `access-${userId}`,
  refreshToken: `refresh-${userId}`,
  expiresIn: 3600,
  refreshExpiresIn: 86_400,
  userId,
});

async function startApp(profileId = '') {
  vi.resetModules();
  (await import('@/sync/server/serverConfig')).setServerUrl('https://one.example');
  const { TokenStorage } = await import('./tokenStorage');
  const { installAuthPorts } = await import('./authPorts');
  const persistence = await import('@/sync/settings/persistence');
  const { profileDefaults } = await import('@/sync/settings/profile');
  const writeProfile = () => persistence.saveProfile({ ...profileDefaults, id: profileId });
  writeProfile();

  const steps: string[] = [];
  const install = (name: keyof AuthPorts, act = async () => {}) =>
    installAuthPorts({
      [name]: () => {
        steps.push(name);
        return act();
      },
    });
  install('syncSetLocalModeCredentials');
  install('syncCreate');
  install('prefetchManagedLlmKeys');
  install('clearManagedLlmKeys');
  // Whatever the app still does before the reload writes the old records back.
  install('clearFileCache', async () => writeProfile());
  install('reloadApp', async () => {
    writeProfile();
    steps.push(`profile "${persistence.loadProfile().id}"`);
  });
  const show = () => steps.push('shown');
  return { ...(await import('./signInOut')), TokenStorage, steps, show, install };
}

beforeEach(() => {
  host.call = null;
});

test('a sign-in is stored, handed to the engine and shown before the engine starts', async () => {
  const { signIn, TokenStorage, steps, show } = await startApp('ada');
  await signIn(tokensOf('ada'), { machineId: 'here' }, show);
  expect(TokenStorage.peekCredentials()).toMatchObject({ userId: 'ada', machineId: 'here' });
  expect(steps).toEqual(['syncSetLocalModeCredentials', 'shown', 'syncCreate', 'prefetchManagedLlmKeys']);
});

test('credentials that can not be stored change nothing', async () => {
  host.call = () => Promise.reject(new Error('host refused'));
  const { signIn, steps, show } = await startApp();
  await expect(signIn(tokensOf('ada'), {}, show)).rejects.toThrow('host refused');
  expect(steps).toEqual([]);
});

test("another account starts afresh in place of the previous one's records", async () => {
  const { signIn, TokenStorage, steps, show } = await startApp('ada');
  await signIn(tokensOf('bob'), {}, show);
  expect(TokenStorage.peekCredentials()?.userId).toBe('bob');
  expect(steps).toEqual(['clearManagedLlmKeys', 'clearFileCache', 'reloadApp', 'profile ""']);
});

test.each([
  ['the host takes them', 'bob'],
  ["the previous account's records go", 'ada'],
])('tokens are not stored for a server that is chosen while %s', async (_name, previousUser) => {
  const { signIn, TokenStorage, steps, show } = await startApp(previousUser);
  const { setServerUrl } = await import('@/sync/server/serverConfig');
  const signingIn = signIn(tokensOf('bob'), {}, show);
  setServerUrl('https://two.example');
  await expect(signingIn).rejects.toThrow();
  expect(await TokenStorage.getCredentials()).toBeNull();
  expect(steps).not.toContain('shown');
});

test('a sign-out removes everything, also when a cache can not be emptied', async () => {
  const { signOut, TokenStorage, steps, show, install } = await startApp('ada');
  await TokenStorage.setCredentials(credentialsOf('ada'));
  install('clearManagedLlmKeys', () => Promise.reject(new Error('locked')));
  await signOut(show);
  expect(await TokenStorage.getCredentials()).toBeNull();
  expect(steps).toEqual(['clearManagedLlmKeys', 'clearFileCache', 'shown', 'reloadApp', 'profile ""']);
});

test('after a sign-out whose reload failed the next account still starts afresh', async () => {
  const { signIn, signOut, steps, show, install } = await startApp('ada');
  install('reloadApp', () => Promise.reject(new Error('no reload')));
  await signOut(show);
  install('reloadApp');
  steps.length = 0;
  await signIn(tokensOf('bob'), {}, show);
  expect(steps).toEqual(['clearManagedLlmKeys', 'clearFileCache', 'reloadApp']);
});

test('after a sign-out whose reload failed the same account keeps its records again', async () => {
  const { signIn, signOut, show, install } = await startApp('ada');
  const { loadSessionDrafts, saveSessionDrafts } = await import('@/sync/settings/persistence');
  install('reloadApp', () => Promise.reject(new Error('no reload')));
  await signOut(show);
  await signIn(tokensOf('ada'), {}, show);
  saveSessionDrafts({ s1: 'hello' });
  expect(loadSessionDrafts()).toEqual({ s1: 'hello' });
});

test.each<[string, (name: string) => Promise<unknown>]>([
  [
    'refuses to forget',
    (name) => (name.includes('clear') ? Promise.reject(new Error('busy')) : Promise.resolve()),
  ],
  [
    'still shows them',
    async (name) => (name.includes('get') ? { accessToken: 'a', refreshToken: 'r', userId: 'ada' } : null),
  ],
])('a sign-out fails aloud when the host that holds the credentials %s', async (_name, call) => {
  host.call = call;
  const { signOut, steps, show } = await startApp();
  await expect(signOut(show)).rejects.toThrow();
  expect(steps).toEqual(['clearManagedLlmKeys']);
});
