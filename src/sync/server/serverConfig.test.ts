/*
 * Checks which server address is in effect, given the build settings, the stored choice, the
 * page's origin and the desktop host. The module settles its default, preset and deployment origin
 * while it loads, so each case prepares its surroundings first and then calls load for a fresh
 * copy. The generation and the listeners start anew with that copy.
 */
import { afterEach, expect, test, vi } from 'vitest';

const CHINA = 'https://cn.cloud.norvo.example';
const GLOBAL = 'https://cloud.norvo.example';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  // resetModules leaves registered mocks in place, so this one is taken back separately.
  vi.doUnmock('@/platform/desktopHost');
});

/**
 * The settings are stubbed before the first import, since a change after it would no longer reach
 * the default server.
 */
async function load(environment: Record<string, string> = {}) {
  vi.resetModules();
  for (const [name, value] of Object.entries(environment)) vi.stubEnv(name, value);
  // Imported after the reset, so that the test and serverConfig share one instance of the store
  // module.
  const { openKeyValueStore } = await import('@/platform/keyValueStore');
  return {
    ...(await import('./serverConfig')),
    ...(await import('./serverRegion')),
    store: openKeyValueStore('server-config'),
  };
}

test('a chosen server takes effect, notifies the listeners and is kept until it is cleared', async () => {
  const server = await load({ NORVO_PELLU_SERVER_URL: `${CHINA}/` });
  const generations: number[] = [];
  const stop = server.subscribeServerConfig((generation) => generations.push(generation));

  server.setServerUrl(' https://own.test:8443/// ');
  expect(server.store.getString('custom-server-url')).toBe('https://own.test:8443');
  expect(server.getServerInfo()).toEqual({ hostname: 'own.test', port: 8443, isCustom: true });
  // The check throws before anything is stored or announced, so the previous address stays in
  // effect.
  expect(() => server.setServerUrl('https://own.test/path')).toThrow('Server URL must not contain a path');
  expect(server.getServerUrl()).toBe('https://own.test:8443');

  // A blank text is trimmed to nothing and handled like null.
  server.setServerUrl('  ');
  expect(server.getServerInfo()).toEqual({ hostname: 'cn.cloud.norvo.example', isCustom: false });
  stop();
  server.setServerUrl(null);
  // The listener saw the first two changes and had stopped before the third, which still raised
  // the generation to 3. The refused address raised nothing.
  expect([generations, server.getServerConfigGeneration()]).toEqual([[1, 2], 3]);
});

test.each([
  ['http://localhost:3005', false],
  ['http://127.0.0.1:3005', false],
  ['https://dev.old.test', false],
  ['http://192.168.1.5', false],
  ['no address', false],
  ['http://localhost:3006', true],
])('a stored custom server %s stays in use: %s', async (url, stays) => {
  const server = await load({
    NORVO_PELLU_SERVER_URL: CHINA,
    NORVO_RETIRED_SERVER_HOST: 'dev.old.test',
  });
  // Written straight into the store, past the checks of setServerUrl, as an entry from an earlier
  // run would be found.
  server.store.set('custom-server-url', url);
  expect(server.getServerUrl()).toBe(stays ? url : CHINA);
  // Reading the address is what deletes an unusable entry, so this has to follow getServerUrl.
  expect(server.store.getString('custom-server-url')).toBe(stays ? url : undefined);
});

test('without a server there is none to require; a preset one stands in, but never for a default', async () => {
  const none = await load();
  expect([none.getServerUrl(), none.isSyncServerConfigured()]).toEqual(['', false]);
  expect(() => none.requireServerUrl()).toThrow('Server unavailable');

  const preset = { NORVO_PRESET_SERVER_URL: 'https://preset.test/' };
  expect((await load(preset)).getServerUrl()).toBe('https://preset.test');
  // The preset is used only when the default is empty.
  expect((await load({ ...preset, NORVO_PELLU_SERVER_URL: CHINA })).getServerUrl()).toBe(CHINA);
});

test('choosing the region of the default server clears the custom one', async () => {
  const server = await load({ NORVO_PELLU_SERVER_URL: CHINA });
  expect(server.setOfficialCloudRegion('global')).toBe(GLOBAL);
  expect([server.getOfficialCloudRegion(), server.isOfficialHostedCloud()]).toEqual(['global', true]);
  // The global address differs from the default, so it is stored as a custom one, yet it still
  // counts as official.
  expect([server.isUsingCustomServer(), server.isCustomNonOfficialServer()]).toEqual([true, false]);

  // This region is the default server's own, so the stored entry is removed and not overwritten.
  server.setOfficialCloudRegion('cn');
  expect([server.getOfficialCloudRegion(), server.isUsingCustomServer()]).toEqual(['cn', false]);
  expect(server.store.getAllKeys()).toEqual([]);
});

test.each([
  ['http://www.cloud.norvo.example:8443', 'global'],
  ['https://CN.cloud.norvo.example', 'cn'],
  ['https://own.test', 'custom'],
  ['', 'custom'],
])('the region of %j is %s', async (url, region) => {
  expect((await load()).getOfficialCloudRegion(url)).toBe(region);
});

// Where the language is empty or null, the region of the default server is offered.
test.each([
  [' zh-TW ', CHINA, 'cn'],
  ['pt', CHINA, 'global'],
  ['', GLOBAL, 'global'],
  [null, CHINA, 'cn'],
])('the first run with the language %j and the default %s offers %s', async (locale, url, region) => {
  const server = await load({ NORVO_PELLU_SERVER_URL: url });
  expect(server.resolveInitialOfficialRegion(locale)).toBe(region);
});

test('a web deployment belongs to the server that serves its page', async () => {
  // Has to precede load, because the page's origin is read once, while the module loads.
  vi.stubGlobal('location', { origin: 'https://served.test' });
  const server = await load();
  expect([server.getServerUrl(), server.getOfficialCloudRegion()]).toEqual(['https://served.test', 'custom']);
  expect(server.isCustomNonOfficialServer()).toBe(true);
  // The choice of a region has no effect here: the address of the deployment comes back.
  expect(server.setOfficialCloudRegion('cn')).toBe('https://served.test');
  expect(() => server.setServerUrl(CHINA)).toThrow('Web server is fixed to the deployment origin');

  // On the same page, a build with a default server uses that one and is no web deployment.
  const withDefault = await load({ NORVO_PELLU_SERVER_URL: CHINA });
  expect([withDefault.getServerUrl(), withDefault.isWebDeployment()]).toEqual([CHINA, false]);
});

test('the desktop host receives every choice, and its refusal changes nothing', async () => {
  vi.stubGlobal('location', { origin: 'https://host-page.test' });
  const invokeDesktopHost = vi.fn().mockRejectedValue(new Error('unknown command'));
  // doMock isn't hoisted and affects only later imports, so it stands before load.
  vi.doMock('@/platform/desktopHost', () => ({ insideDesktopHost: () => true, invokeDesktopHost }));
  const server = await load();
  server.setServerUrl(`${GLOBAL}/`);
  server.setServerUrl(null);
  expect(invokeDesktopHost.mock.calls).toEqual([
    ['norvo_auth_set_server_url', { serverUrl: GLOBAL }],
    ['norvo_auth_set_server_url', { serverUrl: null }],
  ]);
  // Inside the desktop host the page's origin doesn't become the server, so without a choice or a
  // default the address is empty.
  expect(server.getServerUrl()).toBe('');
});
