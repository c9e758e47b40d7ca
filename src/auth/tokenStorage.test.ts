/*
 * Checks where a sign-in is kept and how it is read back: one record for each server in the app's
 * own store, records of earlier layouts that are moved there, and a desktop or embedded host that
 * holds the credentials instead. A test picks the host by setting a handler on the shared platform
 * object before it loads the app; with both handlers null the app uses its own stores. Loading
 * again drops what the modules remember but not what is stored. Several tests leave a read or a
 * write pending and start another, to fix which of them wins.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { credentialsOf, hostAnswerOf, pageStorage } from './credentials.fixture';

type Call = (name: string, args?: unknown) => Promise<unknown>;

/**
 * Hoisted so that the mock factories, which are moved above the imports, can use it. The mocks
 * look at it on each call, so a handler may be set after they are registered.
 */
const platform = vi.hoisted(() => ({ desktop: null as Call | null, android: null as Call | null }));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => platform.desktop !== null,
  invokeDesktopHost: (name: string, args?: unknown) => platform.desktop?.(name, args) ?? Promise.reject(),
}));

vi.mock('@/platform/norvoPhoneUse', () => ({
  norvoPhoneUseModule: () =>
    platform.android && {
      // This host speaks JSON text in both directions. A handler that returns undefined is
      // answered with null, since undefined has no JSON form.
      ownerRpc: async (name: string, params: string) =>
        JSON.stringify((await platform.android?.(name, JSON.parse(params))) ?? null),
    },
}));

// Loaded afresh, its stores use the storage that the window has by then.
vi.unmock('@/platform/keyValueStore');

/** Loads the app's modules afresh, as after a restart: only the stores keep their content. */
async function startApp(serverUrl = 'https://one.example') {
  vi.resetModules();
  const server = await import('@/sync/server/serverConfig');
  server.setServerUrl(serverUrl);
  // The stores are imported after the reset too, so a test that writes to them reaches the same
  // instances as the token storage under test.
  return {
    ...(await import('./tokenStorage')),
    setServerUrl: server.setServerUrl,
    asyncStore: (await import('@/platform/asyncKeyValueStore')).asyncKeyValueStore,
    ownStore: (await import('./authStoreView')).nativeAuthStore(),
  };
}

/** Where an earlier layout kept the record of one server. */
const layoutKey = (serverUrl: string) => `auth_credentials_v2:${encodeURIComponent(serverUrl)}`;

beforeEach(() => {
  platform.desktop = null;
  platform.android = null;
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("a record belongs to its server: another server doesn't see it, and it is back with the first", async () => {
  const { TokenStorage, saveCredentials, setServerUrl } = await startApp();
  const ada = credentialsOf('ada');
  await saveCredentials(ada);
  // Nobody signs out here. Only the address changes, and the record that belongs to the first one
  // must stay stored for the way back.
  setServerUrl('https://two.example');
  expect(TokenStorage.peekCredentials()).toBeNull();
  expect(await TokenStorage.getCredentials()).toBeNull();
  setServerUrl('https://one.example');
  expect(TokenStorage.peekCredentials()).toEqual(ada);
});

test('in a browser the sign-in survives a reload, and a full storage makes room for it', async () => {
  vi.stubGlobal('window', { localStorage: pageStorage(3) });
  const first = await startApp();
  const { configureMobileCacheScope, mobileCacheScope } = await import('@/sync/cache/cacheScope');
  configureMobileCacheScope('https://one.example', 'ada');
  (await import('@/sync/cache/sessionListCache')).saveSessionListCache('machine', []);
  (await import('@/sync/cache/displayProjections')).saveMobileProjection('machine', 'session', {});
  expect(window.localStorage.length).toBe(3);
  await first.saveCredentials(credentialsOf('ada'));
  // Three entries became two although the sign-in was added, so at least two older ones made way
  // for it.
  expect(window.localStorage.length).toBe(2);
  // A renewal may need the room too, and the caches must go on working after it.
  expect(mobileCacheScope()).not.toBeNull();
  expect((await startApp()).TokenStorage.peekCredentials()).toMatchObject({ userId: 'ada' });
});

// In turn: no text, an empty refresh token, a missing one, and JSON that breaks off. Each must
// read as signed out instead of making the read fail.
test.each(['', '{"accessToken":"a","refreshToken":""}', '{"accessToken":"a"}', '{"accessTok'])(
  'the stored text %j is no sign-in',
  async (text) => {
    const { TokenStorage, ownStore } = await startApp();
    ownStore.set('auth_credentials_v2', text);
    expect(await TokenStorage.getCredentials()).toBeNull();
  },
);

test('of the records of an earlier layout the current server gets its own, or without a server the latest', async () => {
  const { TokenStorage, ownStore, setServerUrl } = await startApp('https://three.example');
  // The two records differ in their user and in the end of the refresh token. Only the order of
  // the values 1 and 2 matters: bob's is the later one and wins when no server is set.
  ownStore.set(
    layoutKey('https://one.example'),
    JSON.stringify(credentialsOf('ada', { refreshExpiresAt: 1 })),
  );
  ownStore.set(
    layoutKey('https://two.example'),
    JSON.stringify(credentialsOf('bob', { refreshExpiresAt: 2 })),
  );
  // A lone percent sign can't be decoded as a server address. Such a key has to be passed over
  // without making the search for the other records fail.
  ownStore.set('auth_credentials_v2:%', 'undecodable');
  expect(TokenStorage.peekCredentials()).toBeNull();

  setServerUrl(null);
  expect(TokenStorage.peekCredentials()?.userId).toBe('bob');
  expect(ownStore.get(layoutKey('https://two.example'))).toBeUndefined();
  // Moving must not make another server's tokens fit every server.
  setServerUrl('https://one.example');
  expect(TokenStorage.peekCredentials()?.userId).toBe('ada');
});

test('a record of the oldest layout moves into the own store', async () => {
  const { TokenStorage, asyncStore, ownStore } = await startApp();
  await asyncStore.setItem('auth_credentials_v2', JSON.stringify(credentialsOf('ada')));
  expect((await TokenStorage.getCredentials())?.userId).toBe('ada');
  // The record is moved, not copied: the old store ends up empty and the own store holds just the
  // one key.
  expect(await asyncStore.getAllKeys()).toEqual([]);
  expect(ownStore.keys()).toEqual(['auth_credentials_v2']);
});

test('a sign-out during a first read is not undone by what that read finds', async () => {
  const { TokenStorage, asyncStore } = await startApp();
  await asyncStore.setItem(layoutKey('https://one.example'), JSON.stringify(credentialsOf('ada')));
  // Left pending on purpose, so that the sign-out overtakes it. The late result must neither reach
  // the caller nor be stored again, which the second read below confirms.
  const read = TokenStorage.getCredentials();
  expect(await TokenStorage.removeCredentials()).toBe(true);
  expect(await read).toBeNull();
  expect(await TokenStorage.getCredentials()).toBeNull();
});

test('only a new owner advances the owner generation: before the write and after it', async () => {
  const { TokenStorage, getAuthOwnerGeneration } = await startApp();
  const steps: number[] = [];
  for (const userId of ['ada', 'ada', 'bob']) {
    const before = getAuthOwnerGeneration();
    const write = TokenStorage.setCredentials(credentialsOf(userId));
    // Read without awaiting the write, so the first advance has to happen at once within the call.
    // For ada, ada and bob this gives 1 and 1, then 0 and 0 for the same user, then 1 and 1 again.
    const during = getAuthOwnerGeneration();
    await write;
    steps.push(during - before, getAuthOwnerGeneration() - during);
  }
  expect(steps).toEqual([1, 1, 0, 0, 1, 1]);
});

test('reads share one request to the host, and a sign-in meanwhile makes them resolve to null', async () => {
  let answer = (_record: unknown) => {};
  // Each call to the host leaves a promise open and hands its resolver to the test, which can then
  // answer after the sign-in is complete.
  const read = vi.fn(() => new Promise((resolve) => (answer = resolve)));
  platform.desktop = (name) => (name === 'norvo_auth_get_credentials' ? read() : Promise.resolve());
  const { TokenStorage, saveCredentials } = await startApp();
  const reads = [TokenStorage.getCredentials(), TokenStorage.getCredentials()];
  await saveCredentials(credentialsOf('bob'));
  answer(hostAnswerOf(credentialsOf('ada')));
  // The answer about ada is out of date once bob has signed in. Both reads get null and not her
  // record, and bob's stays in place.
  expect(await Promise.all(reads)).toEqual([null, null]);
  expect(read).toHaveBeenCalledTimes(1);
  expect(TokenStorage.peekCredentials()?.userId).toBe('bob');
});

test('a read that starts during a sign-in does not make the sign-in fail', async () => {
  platform.android = async () => null;
  const { TokenStorage, saveCredentialsLocal } = await startApp();
  // Not awaited before the read begins, so the two overlap. Awaiting it afterwards would fail the
  // test if the read had made it reject.
  const save = saveCredentialsLocal(credentialsOf('ada'));
  const read = TokenStorage.getCredentials();
  await save;
  await read;
  expect(TokenStorage.peekCredentials()?.userId).toBe('ada');
});

test.each([
  ['desktop', 3_000],
  ['android', 20_000],
] as const)('an unreachable %s host is given up after %i ms', async (kind, budgetMs) => {
  vi.useFakeTimers();
  // Each attempt fails at once, so the wait comes from the storage, which keeps the read pending
  // until its time is used up.
  platform[kind] = () => Promise.reject(new Error('starting'));
  const { TokenStorage } = await startApp();
  const settled = vi.fn();
  TokenStorage.getCredentials().then(settled);
  // At 2,800 or 19,800 ms the read must still be open; 200 ms later it resolves to null. The async
  // form also lets promise callbacks run between timers.
  await vi.advanceTimersByTimeAsync(budgetMs - 200);
  expect(settled).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(200);
  expect(settled).toHaveBeenCalledWith(null);
});

test('a host without the issuer of its tokens gets them back with the server address', async () => {
  const saved: unknown[] = [];
  const ada = credentialsOf('ada', { machineId: undefined });
  platform.desktop = async (name, args) => {
    // Only the saves are recorded. Whatever the command, the answer is the same record with the
    // mark that its issuer is missing.
    if (name === 'norvo_auth_save_credentials') saved.push(args);
    return { ...hostAnswerOf(ada), issuerMissing: true };
  };
  const { TokenStorage } = await startApp();
  expect(await TokenStorage.getCredentials()).toEqual(ada);
  // Exactly one save is expected, with the host's own fields unchanged and the address of the
  // current server added.
  expect(saved).toEqual([{ args: { ...hostAnswerOf(ada), serverUrl: 'https://one.example' } }]);
});

test.each([
  ['keeps them', true],
  ['loses them', false],
])('an embedded host without credentials gets the app’s own, and %s', async (_name, keeps) => {
  let stored: unknown = null;
  platform.android = async (name, args) => {
    // A host that loses the record accepts the save but goes on answering null, as if nothing had
    // been handed over.
    if (name === 'auth-save-credentials' && keeps) stored = args;
    return stored;
  };
  const { TokenStorage, ownStore } = await startApp();
  ownStore.set('auth_credentials_v2', JSON.stringify(credentialsOf('ada')));
  // The own store has a record, yet a look without asking the host must not report it while a host
  // is in charge.
  expect(TokenStorage.peekCredentials()).toBeNull();
  expect((await TokenStorage.getCredentials())?.userId).toBe('ada');
  // The own copy goes only when the host has really kept the record. Otherwise it is the last one
  // left, and removing it would sign the user out.
  expect(ownStore.keys()).toEqual(keeps ? [] : ['auth_credentials_v2']);
});
