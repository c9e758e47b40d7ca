import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { AuthPorts } from './authPorts';
import { credentialsOf, pageStorage } from './credentials.fixture';

const host = vi.hoisted(() => ({ call: null as ((name: string) => Promise<unknown>) | null }));
const dismissAllNotifications = vi.hoisted(() => vi.fn(async () => {}));

vi.mock('@/platform/notifications', () => ({ dismissAllNotifications }));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.call !== null,
  invokeDesktopHost: (name: string) => host.call?.(name) ?? Promise.reject(new Error('no host')),
}));

// Loaded afresh, its stores use the storage that the window has by then.
vi.unmock('@/platform/keyValueStore');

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
  const { recordsOwner } = await import('@/sync/settings/recordsOwner');
  const { profileDefaults } = await import('@/sync/settings/profile');
  const writeProfile = () => persistence.saveProfile({ ...profileDefaults, id: profileId });
  writeProfile();

  const signInOut = await import('./signInOut');
  if (profileId) await signInOut.restoreAccount(credentialsOf(profileId));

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
  return { ...signInOut, ...persistence, recordsOwner, TokenStorage, steps, show, install };
}

beforeEach(() => {
  host.call = null;
  dismissAllNotifications.mockClear();
});

afterEach(() => {
  vi.unstubAllGlobals();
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

test('nobody is signed in, and nothing removed, if the user would rather keep what the previous account has not sent', async () => {
  const { signIn, TokenStorage, steps, show, install, saveSessionDrafts, loadSessionDrafts } =
    await startApp('ada');
  saveSessionDrafts({ s1: 'a letter' });
  install('confirmReplacedAccount', () => Promise.reject(new Error('cancelled')));
  await expect(signIn(tokensOf('bob'), {}, show)).rejects.toThrow('cancelled');
  expect([TokenStorage.peekCredentials(), loadSessionDrafts(), steps]).toEqual([
    null,
    { s1: 'a letter' },
    ['confirmReplacedAccount'],
  ]);
  await signIn(tokensOf('ada'), {}, show);
  expect(steps.filter((step) => step === 'confirmReplacedAccount')).toHaveLength(1);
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

test('the notifications are ended while the account is still signed in, but a sign-out does not wait for long', async () => {
  const { signOut, TokenStorage, steps, show, install } = await startApp('ada');
  await TokenStorage.setCredentials(credentialsOf('ada'));
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let holder: string | undefined;
  install('endNotifications', () => {
    holder = TokenStorage.peekCredentials()?.userId;
    return new Promise(() => {});
  });
  const signingOut = signOut(show);
  await vi.advanceTimersByTimeAsync(3_000);
  await signingOut;
  expect(holder).toBe('ada');
  expect(dismissAllNotifications).toHaveBeenCalledOnce();
  expect(steps.slice(0, 2)).toEqual(['endNotifications', 'clearManagedLlmKeys']);
});

test.each([
  ['a sign-out', ({ signOut, show }) => signOut(show)],
  ['the sign-in of another account', ({ signIn, show }) => signIn(tokensOf('bob'), {}, show)],
] satisfies [string, (app: Awaited<ReturnType<typeof startApp>>) => Promise<void>][])(
  'after %s no companion device acts for the previous account',
  async (_name, leave) => {
    const app = await startApp('ada');
    const { ensureCompanionDevice, readCachedDevice } = await import('@/companion/companionDevices');
    const { companionStore } = await import('@/companion/companionStore');
    const serverUrl = 'https://one.example';
    const kinds = ['apple-watch', 'phone', 'quick-ask'];
    const fetch = async () => Response.json({ deviceId: 'd', token: 'cmp_ada' });
    const kv = companionStore();
    for (const kind of kinds) await ensureCompanionDevice({ kv, serverUrl, deviceName: 'd', fetch, kind });
    await leave(app);
    expect(kinds.map((kind) => readCachedDevice(kv, serverUrl, kind))).toEqual([null, null, null]);
  },
);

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
])('a sign-out fails with an error when the host that stores the credentials %s', async (_name, call) => {
  host.call = call;
  const { signOut, steps, show, saveSessionDrafts, loadSessionDrafts } = await startApp('ada');
  await expect(signOut(show)).rejects.toThrow();
  expect(steps).toEqual(['clearManagedLlmKeys']);
  saveSessionDrafts({ s1: 'still signed in' });
  expect(loadSessionDrafts()).toEqual({ s1: 'still signed in' });
});

type App = Awaited<ReturnType<typeof startApp>>;

test.each<[string, (app: App) => Promise<unknown>, boolean]>([
  ['the same user signs in', (app) => app.signIn(tokensOf('ada'), {}, app.show), true],
  ['another user signs in', (app) => app.signIn(tokensOf('bob'), {}, app.show), false],
  ["a host holds another user's sign-in", (app) => app.restoreAccount(credentialsOf('bob')), false],
  [
    'the same user id signs in on another server',
    async (app) => {
      (await import('@/sync/server/serverConfig')).setServerUrl('https://two.example');
      await app.signIn(tokensOf('ada'), {}, app.show);
    },
    false,
  ],
])('records without a profile stay with their owner alone when %s', async (_name, act, areKept) => {
  vi.stubGlobal('window', { localStorage: pageStorage() });
  const earlier = await startApp();
  await earlier.signIn(tokensOf('ada'), {}, earlier.show);
  earlier.saveSessionDrafts({ s1: 'secret' });

  const app = await startApp();
  await act(app);
  expect(app.loadSessionDrafts()).toEqual(areKept ? { s1: 'secret' } : {});
  expect(app.steps.includes('reloadApp')).toBe(!areKept);
});

test('an account that comes back starts afresh if another one has signed in by another window meanwhile', async () => {
  vi.stubGlobal('window', { localStorage: pageStorage() });
  const here = await startApp();
  const other = await startApp();
  await here.signIn(tokensOf('ada'), {}, here.show);
  await other.signIn(tokensOf('bob'), {}, other.show);
  here.steps.length = 0;
  await here.signIn(tokensOf('ada'), {}, here.show);
  expect(here.steps).toContain('reloadApp');
  expect(here.steps).not.toContain('shown');
});

test('a window that starts while another one signs out waits for it, and claims nothing', async () => {
  vi.stubGlobal('window', { localStorage: pageStorage() });
  let lastTask: Promise<unknown> = Promise.resolve();
  const request = (name: string, task: () => Promise<void>) => {
    // A window holds the lock of this name for as long as it is open.
    if (name.startsWith('window/')) return task();
    lastTask = lastTask.then(task);
    return lastTask;
  };
  vi.stubGlobal('navigator', { locks: { request } });
  const here = await startApp();
  await here.signIn(tokensOf('ada'), {}, here.show);
  let finish = () => {};
  here.install('clearManagedLlmKeys', () => new Promise((resolve) => (finish = resolve)));
  const signingOut = here.signOut(here.show);
  await vi.waitFor(() => expect(here.steps).toContain('clearManagedLlmKeys'));

  const other = await startApp();
  const credentials = other.TokenStorage.peekCredentials();
  if (!credentials) throw new Error('The credentials were removed too early');
  const restoring = other.restoreAccount(credentials);
  finish();
  await signingOut;
  expect(await restoring).toBe(false);
  expect(other.steps).toContain('reloadApp');
  expect(other.recordsOwner()).toBeNull();
});

test('a window in local mode writes on after a sign-in elsewhere, and neither after the sign-out nor for the next user', async () => {
  vi.stubGlobal('window', { localStorage: pageStorage() });
  host.call = async () => null;
  const [here, other] = [await startApp(), await startApp()];
  const written = (draft: string) => {
    here.saveSessionDrafts({ s1: draft });
    return here.loadSessionDrafts().s1;
  };
  expect(written('local')).toBe('local');
  await other.signIn(tokensOf('ada'), {}, other.show);
  expect(written("ada's")).toBe("ada's");
  await other.signOut(other.show);
  expect(written('after the sign-out')).toBeUndefined();
  const next = await startApp();
  await next.signIn(tokensOf('bob'), {}, next.show);
  expect(written("in bob's records")).toBeUndefined();
});
