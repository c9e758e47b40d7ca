/*
 * Checks how a plugin's package reaches a machine, from naming the platform and choosing an
 * archive to sending the install request, once or for a whole list of managed plugins. The
 * socket's `machineRPC` is spied on, so the install code runs as usual and the tests read the
 * request that it passes on. Plugins go through `HostPluginSchema`, which fills in what a test
 * leaves out.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { chooseHostPluginArtifact, hostPluginPlatformCandidates } from './artifacts';
import { autoInstallAndUpgradeManagedHostPlugins } from './autoInstall';
import { HostPluginSchema } from './hostPlugin';
import { installLatestHostPluginPackage } from './installHostPlugin';

const machine = vi.spyOn(apiSocket, 'machineRPC');
// `void` matters here: the mock is itself a function, and Vitest would call a function returned
// from this hook as its cleanup.
beforeEach(() => void machine.mockReset().mockResolvedValue({ success: true }));

const SERVER = 'https://plugins.example';
const archive = (platform: string, fields: object = { downloadEndpoint: '/archive' }) => ({
  platform,
  sha256: 'sum',
  ...fields,
});
const release = (version: string, platforms: object[] = [archive('all')]) => ({ version, platforms });
const plugin = (id: string, fields: object, releases = [release('1'), release('2')]) =>
  HostPluginSchema.parse({ id, package: { latestVersion: '2', releases }, ...fields });

test.each([
  ['Linux_X86_64', ['linux-x64']],
  ['macos-arm64', ['darwin-aarch64']],
  ['windows-amd64', ['windows-x64']],
  ['mac', ['mac']],
])('%s is looked for as %j', (platform, names) => {
  expect(hostPluginPlatformCandidates(platform)).toEqual(names);
});

// A matching processor wins over `all` even when it is listed later, and an archive for another
// processor is not taken.
test.each([
  [['darwin-x64', 'all'], 'darwin-arm64', 'all'],
  [['darwin-x64'], 'darwin-arm64', undefined],
  [['all', 'darwin-aarch64'], 'darwin-arm64', 'darwin-aarch64'],
])('of %j, %s takes %s', (platforms, platform, chosen) => {
  const artifacts = platforms.map((name) => archive(name));
  expect(chooseHostPluginArtifact(artifacts, platform)?.platform).toBe(chosen);
});

test('a machine is sent the archives of the newest release for all platforms', async () => {
  // The endpoint is joined to the server, the full address is kept and the archive with neither is
  // dropped, so two of the three are sent.
  const platforms = [
    archive('all'),
    archive('linux-x64', { archiveUrl: 'https://a/b' }),
    archive('none', {}),
  ];
  const onProgress = vi.fn();
  const wanted = plugin('p', {}, [release('1'), release('2', platforms)]);
  await installLatestHostPluginPackage('m', wanted, { serverUrl: SERVER, onProgress });
  expect(machine.mock.lastCall?.slice(1, 3)).toEqual([
    'install-host-plugin-from-artifacts',
    {
      pluginId: 'p',
      version: '2',
      artifacts: [
        { ...archive('all'), archiveUrl: `${SERVER}/archive` },
        { platform: 'linux-x64', sha256: 'sum', archiveUrl: 'https://a/b' },
      ],
    },
  ]);
  expect(onProgress.mock.calls).toEqual([[5], [100]]);

  const refused = async (fields: object, releases?: ReturnType<typeof release>[]) =>
    (await installLatestHostPluginPackage('m', plugin('p', fields, releases), { serverUrl: SERVER })).error;
  // Each case gets one check further: no package, no release, then a release whose only archive
  // has no address.
  expect(await refused({ package: null })).toBe('Plugin has no package index');
  expect(await refused({}, [])).toBe('Plugin package artifact not found');
  expect(await refused({}, [release('2', [archive('all', {})])])).toBe('Plugin package URL is unavailable');
});

test('managed plugins are installed and old ones upgraded, each attempt once', async () => {
  const plugins = [
    plugin('managed', { autoInstall: true }),
    plugin('optional', {}),
    plugin('old', { installed: true, installedVersion: '1.9' }),
    plugin('new', { installed: true, installedVersion: '2.0' }),
    plugin('foreign', { autoInstall: true }, [release('2', [archive('windows-x64')])]),
  ];
  const attempts = new Set<string>();
  const run = () => autoInstallAndUpgradeManagedHostPlugins('m', plugins, SERVER, attempts, 'linux-x64');
  // This failure hits `managed`, the first to be installed. Its key stays in `attempts` all the
  // same, so the second run leaves it alone and the machine is called twice in all. `new` needs
  // nothing because 2.0 equals 2, and `foreign` leaves no key because it has no archive for Linux.
  machine.mockRejectedValueOnce(new Error('offline'));
  expect(await run()).toEqual(['old']);
  expect([...attempts]).toEqual(['managed:auto-install:2:all:sum', 'old:1.9->2:all:sum']);
  expect(await run()).toEqual([]);
  expect(machine).toHaveBeenCalledTimes(2);
});
