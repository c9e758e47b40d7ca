// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { runBoot, useBootResult } from './useBootResult';

/**
 * One object stands behind several mocks, and the tests steer them through its fields. It must be
 * hoisted, because some of the factories read it while the imports are being resolved.
 */
const world = vi.hoisted(() => ({
  cloudSync: true,
  localModeEligible: false,
  getCredentials: vi.fn(),
  waitForLocalDaemon: vi.fn(),
  syncRestore: vi.fn(),
  syncInitLocalMode: vi.fn(),
  syncSetLocalModeCredentials: vi.fn(),
  reloadApp: vi.fn(),
  engineAccount: null as string | null,
  // Replaced by the hook's listener once it subscribes; calling it then plays a change of server.
  changeServer: () => {},
}));

vi.mock('./loadFonts', () => ({ loadFonts: async () => {} }));
vi.mock('@/auth/authPorts', () => ({ authPorts: world }));
// With false, runBoot would return a promise that never settles.
vi.mock('@/auth/signInOut', () => ({ restoreAccount: async () => true }));
vi.mock('@/auth/tokenStorage', () => ({ TokenStorage: world }));
vi.mock('@/config/localMode', () => ({ isDesktopLocalModeEnabled: () => world.localModeEligible }));
vi.mock('@/config/runtimeCapabilities', () => ({ isCloudSyncEnabled: () => world.cloudSync }));
vi.mock('@/config/serverEdition', () => ({ _clearServerEditionCache: () => {} }));
vi.mock('@/sync/localDaemonGate', () => world);
vi.mock('@/sync/engine/lazySync', () => ({
  ...world,
  // Reads the account at the time of the call. The spread above copies only the value that the
  // field had when the mock was made.
  loadSync: async () => ({ sync: { getAccountId: () => world.engineAccount } }),
}));
vi.mock('@/sync/server/serverConfig', () => ({
  subscribeServerConfig: (listener: () => void) => {
    world.changeServer = listener;
    return () => {};
  },
}));

const ANNA = { token: 'anna' };
const BERT = { token: 'bert' };

beforeEach(() => {
  // After the reset, waitForLocalDaemon returns undefined, so a run doesn't wait unless a test
  // says so. The plain fields aren't mocks and have to be set back by hand.
  vi.resetAllMocks();
  Object.assign(world, { cloudSync: true, localModeEligible: false, engineAccount: null });
});

// The cloud needs both credentials and cloud sync. Failing that, an eligible app starts in local
// mode, with or without credentials. In the last two cases the engine is only loaded when idle,
// which neither spy records.
test.each([
  { credentials: ANNA, cloudSync: true, localModeEligible: true, starts: 'cloud' },
  { credentials: ANNA, cloudSync: false, localModeEligible: true, starts: 'local' },
  { credentials: null, cloudSync: true, localModeEligible: true, starts: 'local' },
  { credentials: ANNA, cloudSync: false, localModeEligible: false, starts: 'nothing' },
  { credentials: null, cloudSync: true, localModeEligible: false, starts: 'nothing' },
])('%o', async ({ credentials, starts, ...facts }) => {
  Object.assign(world, facts);
  world.getCredentials.mockResolvedValue(credentials);

  expect(await runBoot(() => true)).toEqual({ credentials, localMode: starts === 'local', failure: null });
  expect(world.syncRestore.mock.calls).toEqual(starts === 'cloud' ? [[credentials]] : []);
  expect(world.syncInitLocalMode.mock.calls).toEqual(starts === 'local' ? [[credentials]] : []);
});

// Both cases choose local mode before the engine fails. Without credentials, resolveStartupFailure
// still reports localMode as false.
test.each([
  { credentials: ANNA, localMode: true },
  { credentials: null, localMode: false },
])('an engine that fails to start leaves $credentials in local mode: $localMode', async (outcome) => {
  Object.assign(world, { cloudSync: false, localModeEligible: true });
  world.getCredentials.mockResolvedValue(outcome.credentials);
  world.syncInitLocalMode.mockRejectedValue(new Error('no socket'));

  expect(await runBoot(() => true)).toEqual({ ...outcome, failure: 'no socket' });
});

test('the credentials are read once the daemon is ready, and a run has no effect after a change of server', async () => {
  let daemonIsReady = () => {};
  // Holds back the first run only; later runs pass the daemon at once.
  world.waitForLocalDaemon.mockReturnValueOnce(new Promise<void>((resolve) => (daemonIsReady = resolve)));
  const { results, unmount } = drawHook(useBootResult);
  await act(async () => {});
  expect(world.getCredentials).not.toHaveBeenCalled();

  // The second run reads first and gets BERT. The first run, released afterwards, gets ANNA, but
  // its signal is aborted, so it must neither start the engine nor replace the result.
  world.getCredentials.mockResolvedValueOnce(BERT).mockResolvedValue(ANNA);
  await act(async () => world.changeServer());
  await act(async () => daemonIsReady());
  expect(results.at(-1)?.result?.credentials).toBe(BERT);
  expect(world.syncRestore.mock.calls).toEqual([[BERT]]);

  // Without a render in between, the providers would keep the sign-in of the last server.
  results.length = 0;
  await act(async () => world.changeServer());
  // The undefined comes from the render in which the new run has no result yet.
  expect(results.map(({ result }) => result?.credentials)).toEqual([undefined, ANNA]);
  unmount();
});

test("a change of server ends the connection, and local mode never shows the last server's account", async () => {
  world.localModeEligible = true;
  world.getCredentials.mockResolvedValueOnce(ANNA).mockResolvedValue(null);
  const { results, unmount } = drawHook(useBootResult);
  await act(async () => {});
  // The mocked syncRestore records no account, so the test sets the one that the engine would now
  // hold.
  world.engineAccount = 'anna';

  // This run finds no credentials and chooses local mode, but the engine still has an account, so
  // it asks for a reload instead of calling syncInitLocalMode.
  await act(async () => world.changeServer());
  expect(world.syncSetLocalModeCredentials.mock.calls).toEqual([[null]]);
  expect(world.reloadApp).toHaveBeenCalledOnce();
  // The mocked reload leaves the page running, which shows that the run stays unsettled and
  // delivers no result.
  expect(results.at(-1)?.result).toBeNull();
  unmount();
});
