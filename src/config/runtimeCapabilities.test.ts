import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.doUnmock('@/platform/localDaemon');
});

async function load(variant: string, serverUrl: string, hasHost: boolean) {
  vi.resetModules();
  vi.stubEnv('NORVO_BUILD_VARIANT', variant);
  vi.stubEnv('NORVO_PELLU_SERVER_URL', serverUrl);
  vi.doMock('@/platform/localDaemon', () => ({ hasLocalDaemon: () => hasHost }));
  return import('./runtimeCapabilities');
}

test.each([
  ['orlet', true, true],
  ['orlet', false, false],
  ['tulv', true, false],
  ['vessu', true, false],
])(
  '%s, with a host beside the app: %s, offers local sessions: %s',
  async (variant, hasHost, localSessions) => {
    const { getRuntimeCapabilities } = await load(variant, '', hasHost);
    expect(getRuntimeCapabilities()).toEqual({ localSessions, accountAuth: false, cloudSync: false });
  },
);

test('the cloud needs a server and a token', async () => {
  const withServer = await load('', 'https://own.test', false);
  expect(withServer.getRuntimeCapabilities()).toMatchObject({ accountAuth: true, cloudSync: true });
  expect(['token', ' ', null].map(withServer.canUseCloudServerAccess)).toEqual([true, false, false]);
  expect((await load('', '', false)).canUseCloudServerAccess('token')).toBe(false);
});
