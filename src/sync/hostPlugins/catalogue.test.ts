/*
 * Checks the way of a plugin catalogue from its address to the merged list: finding the server,
 * requesting and caching the document, turning entries into plugins, joining them with a machine's
 * own and loading a package's index. No server or machine is contacted, since the answers are
 * queued on mocks or come from a fake `fetch`. Each test starts outside a private deployment, and
 * those that need one switch it on themselves. The fetcher tests also control the clock or the
 * order in which answers arrive.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { publicFetch } from '@/net/publicFetch';
import { openKeyValueStore } from '@/platform/keyValueStore';
import { apiSocket } from '../apiSocket';
import { officialCloudOrigins, privateDeploymentPolicy } from '../server/endpointPolicy';
import { createPluginCatalogFetcher } from './catalogueFetcher';
import { catalogEntryToHostPluginItem, mergeHostPluginsWithCatalog } from './catalogueMerge';
import {
  getPluginCatalogServerUrl,
  pluginCatalogEndpoint,
  resolveHostPluginPackageUrl,
  resolvePluginCatalogServerUrl,
} from './catalogueServer';
import { type HostPlugin, HostPluginSchema } from './hostPlugin';
import { fetchHostPluginPackageIndex } from './pluginCatalogue';

// With `spy` the real functions keep running until a test overrides them, so
// `officialCloudOrigins` still gives its real list.
vi.mock('../server/endpointPolicy', { spy: true });
vi.mock('../server/serverConfig', async (original) => ({
  ...(await original()),
  // The slash at the end is deliberate: the expected addresses lack it, which shows that it is
  // removed.
  getServerUrl: () => 'https://app.example/',
}));
// The rest of the module must stay real, because the fetcher takes its default timeout from it
// when it loads.
vi.mock('@/net/publicFetch', async (original) => ({ ...(await original()), publicFetch: vi.fn() }));
const machine = vi.spyOn(apiSocket, 'machineRPC');

const inPrivateDeployment = () => vi.mocked(privateDeploymentPolicy).mockReturnValue(true);
const SERVER = 'https://plugins.example';

// `void` matters here: `mockReturnValue` returns the mock, which is a function, and Vitest would
// call a returned function as the cleanup.
beforeEach(() => void vi.mocked(privateDeploymentPolicy).mockReturnValue(false));
// Also drops queued answers that a failed test didn't use, which the next test would otherwise
// receive.
afterEach(() => void machine.mockReset());

const json = (body: unknown, headers: HeadersInit = {}) => new Response(JSON.stringify(body), { headers });

// In the second row the path is removed although it occurs twice, in mixed case and with slashes
// after it. A blank server gives an empty address and not a bare path.
test.each([
  [SERVER, `${SERVER}/v1/plugins`],
  [` ${SERVER}/V1/Plugins/v1/plugins// `, `${SERVER}/v1/plugins`],
  [`${SERVER}/base/`, `${SERVER}/base/v1/plugins`],
  [' ', ''],
])('the catalogue of "%s" is at "%s"', (server, address) =>
  expect(pluginCatalogEndpoint(server)).toBe(address),
);

test('without an address the official cloud publishes it, or in a private deployment the own server', async () => {
  // A missing argument means the app's own server, while an empty one means that none is set and
  // leads to the official cloud.
  expect(getPluginCatalogServerUrl()).toBe('https://app.example');
  expect(getPluginCatalogServerUrl('')).toBe(officialCloudOrigins()[0]);
  inPrivateDeployment();
  expect(getPluginCatalogServerUrl('')).toBe('https://app.example');

  const marketIs = (answer: object) => machine.mockResolvedValueOnce(answer);
  // The machine's market wins over the given address, and loses the catalogue's path.
  marketIs({ success: true, markets: [{ marketType: 'plugin', url: `${SERVER}/v1/plugins` }] });
  expect(await resolvePluginCatalogServerUrl('m', 'https://given.example')).toBe(SERVER);
  // Without a market of the type "plugin" the given address is used.
  marketIs({ success: true, markets: [{ marketType: 'skillhub', url: SERVER }] });
  expect(await resolvePluginCatalogServerUrl('m', 'https://given.example')).toBe('https://given.example');
  // An answer without `success` must reject and not fall back to another server.
  marketIs({});
  await expect(resolvePluginCatalogServerUrl('m')).rejects.toThrow(
    'Unable to read daemon marketplace configuration',
  );
});

// A leading slash starts at the host and drops "/base"; without it the address is appended to the
// base. A complete address stays as written, even with its scheme in capitals.
test.each([
  ['/a', 'https://plugins.example/a'],
  ['a', 'https://plugins.example/base/a'],
  ['HTTP://b/c', 'HTTP://b/c'],
  ['', null],
])('"%s" in the catalogue is %s', (address, url) => {
  expect(resolveHostPluginPackageUrl(address, `${SERVER}/base`)).toBe(url);
});

test('a catalogue is requested once a minute at most, and sent again only when it has changed', async () => {
  let now = 0;
  const store = openKeyValueStore('catalogues');
  const fetch = vi.fn(async (_address: string, _request: RequestInit) => json({ first: 1 }, { etag: 'a' }));
  const create = () => createPluginCatalogFetcher({ fetch, now: () => now, store: () => store });
  const requestHeaders = () => fetch.mock.lastCall?.[1].headers;

  const fetcher = create();
  // Two simultaneous calls share one request, and at 59 seconds the answer is still fresh, hence a
  // single call of `fetch`.
  expect(await Promise.all([fetcher.get(SERVER), fetcher.get(SERVER)])).toEqual([{ first: 1 }, { first: 1 }]);
  now = 59_000;
  await fetcher.get(SERVER);
  expect(fetch).toHaveBeenCalledOnce();

  // One response can serve several times here, because the fetcher never reads the body of a 304.
  const unchanged = new Response(null, { status: 304 });
  fetch.mockResolvedValueOnce(unchanged);
  now = 61_000;
  expect(await fetcher.get(SERVER)).toEqual({ first: 1 });
  expect(requestHeaders()).toEqual({ 'If-None-Match': 'a' });
  // The confirmation at 61 seconds renewed the entry, so it is only 59 seconds old now. Counted
  // from the first answer it would be 120 and cause a third request.
  now = 120_000;
  await fetcher.get(SERVER);
  expect(fetch).toHaveBeenCalledTimes(2);
  fetcher.invalidate();
  await fetcher.get(SERVER);
  expect(fetch).toHaveBeenCalledTimes(3);

  // After a restart the stored one counts only once the server has confirmed it.
  fetch.mockRejectedValueOnce(new Error('offline'));
  await expect(create().get(SERVER)).rejects.toThrow('offline');
  fetch.mockResolvedValueOnce(unchanged);
  expect(await create().get(SERVER)).toEqual({ first: 1 });
  // With nothing stored there is no document that a 304 could confirm, so it counts as an error.
  store.clearAll();
  fetch.mockResolvedValueOnce(unchanged);
  await expect(create().get(SERVER)).rejects.toThrow('plugin catalog HTTP 304');
});

test('an answer that was requested before a change does not count afterwards', async () => {
  // Holds the `resolve` of each request in the order of the calls, so that the second can be
  // answered before the first.
  const answers: ((response: Response) => void)[] = [];
  const fetcher = createPluginCatalogFetcher({
    fetch: () => new Promise((resolve) => answers.push(resolve)),
  });
  const early = fetcher.get(SERVER);
  fetcher.invalidate();
  const late = fetcher.get(SERVER);
  answers[1]?.(json({ version: 2 }));
  expect(await late).toEqual({ version: 2 });
  // The early caller still gets its answer, but the revision has risen from 0 to 1 since the
  // request, so version 2 stays cached. A third request would never be answered here.
  answers[0]?.(json({ version: 1 }));
  await early;
  expect(await fetcher.get(SERVER)).toEqual({ version: 2 });
});

/**
 * The entry's id is "p" throughout, while a manifest may name another.
 */
const entry = (manifest: object, fields: object = {}) => ({ id: 'p', manifest, ...fields });
const item = (manifest: object, fields?: object) =>
  catalogEntryToHostPluginItem(entry(manifest, fields), SERVER);

test('an entry of the catalogue is a plugin that is not installed', () => {
  expect(item({}, { latestVersion: '2' })).toMatchObject({
    id: 'p',
    name: 'p',
    icon: 'cube-outline',
    color: '#888888',
    enabled: false,
    installed: false,
    origin: 'store',
    version: '2',
    package: { latestVersion: '2', indexUrl: `${SERVER}/v1/plugins/p/index`, releases: [] },
  });
  // The manifest's id is trimmed and wins, but the index keeps the entry's id. The surface with
  // the value 0 is left out, and the others follow the order of `SURFACES`.
  expect(item({ id: ' own ', surfaces: { mcp: 0, prompt: {}, auth: { command: 'a' } } })).toMatchObject({
    id: 'own',
    surfaces: ['auth', 'prompt'],
    auth: { command: 'a' },
    package: { indexUrl: `${SERVER}/v1/plugins/p/index` },
  });
  expect(item({ origin: 'builtin' })).toBeNull();
  expect(item({ origin: 'builtin', autoInstall: true })?.origin).toBe('builtin');
  expect(catalogEntryToHostPluginItem({ id: 'p' }, SERVER)).toBeNull();
});

test('the texts of a plugin come from the catalogue, and its state from the machine', () => {
  const own = HostPluginSchema.parse({
    id: 'p',
    name: 'Own',
    description: 'Own words',
    developer: 'Me',
    origin: 'user',
    featured: true,
    status: 'enabled',
    recommendations: [{ id: 'own' }],
  });
  const items = [
    item({ recommendations: [{ id: 'theirs' }] }, { latestVersion: '2' }),
    item({ id: 'q' }),
  ].filter((other): other is HostPlugin => other !== null);
  const [merged, other] = mergeHostPluginsWithCatalog([own], items);
  // The name is "p" because the catalogue's item falls back to its id, which replaces "Own". The
  // item has no description, so the machine's remains; its `featured` is an explicit false and
  // overrides true.
  expect(merged).toMatchObject({
    name: 'p',
    description: 'Own words',
    developer: 'Me',
    origin: 'store',
    featured: false,
    enabled: true,
    status: 'enabled',
    recommendations: [{ id: 'own' }],
    package: { latestVersion: '2' },
  });
  expect(other).toMatchObject({ id: 'q', installed: false });
  const silent = { ...own, recommendations: [] };
  expect(mergeHostPluginsWithCatalog([silent], items)[0]?.recommendations[0]?.id).toBe('theirs');
  expect(mergeHostPluginsWithCatalog([own], [])).toEqual([own]);
});

test('archives are where their index is, and an unreadable index is a failure', async () => {
  // The index has another host than the catalogue, which shows that "/b" is resolved against the
  // index.
  const published = { indexUrl: 'https://index.example/a/index', latestVersion: '1', releases: [] };
  const platforms = [{ platform: 'all', downloadEndpoint: '/b', sha256: 'c' }];
  vi.mocked(publicFetch).mockResolvedValueOnce(json({ releases: [{ version: '2', platforms }] }));
  expect(await fetchHostPluginPackageIndex(published, SERVER)).toMatchObject({
    latestVersion: '1',
    releases: [{ version: '2', platforms: [{ archiveUrl: 'https://index.example/b', sha256: 'c' }] }],
  });
  vi.mocked(publicFetch).mockResolvedValueOnce(new Response('', { status: 500 }));
  await expect(fetchHostPluginPackageIndex(published, SERVER)).rejects.toThrow(
    'Failed to refresh plugin index: HTTP 500',
  );
});
