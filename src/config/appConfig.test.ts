import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.doUnmock('@/platform/appManifest');
});

async function load(embedded: unknown, running: unknown, environment: Record<string, string> = {}) {
  vi.resetModules();
  for (const [name, value] of Object.entries(environment)) vi.stubEnv(name, value);
  vi.doMock('@/platform/appManifest', () => ({
    embeddedManifest: () => embedded,
    runningManifest: () => running,
  }));
  const { config } = await import('./appConfig');
  const { buildSetting, collectBuildSettings } = await import('./buildSettings');
  return { config, buildSetting, collectBuildSettings };
}

test('the running manifest is laid over the embedded one, and the environment names the server', async () => {
  const embedded = JSON.stringify({ extra: { app: { serverUrl: 'https://a.test', wechatAppId: 'wx1' } } });
  const running = { extra: { app: { serverUrl: 'https://b.test' } } };
  expect((await load(embedded, running)).config).toEqual({ serverUrl: 'https://b.test', wechatAppId: 'wx1' });

  const { config } = await load(embedded, running, { NORVO_PELLU_SERVER_URL: 'https://c.test' });
  expect(config.serverUrl).toBe('https://c.test');
});

test.each(['{"extra":', 'null', { extra: 'text' }, { extra: { app: ['a'] } }, null])(
  'a manifest that can’t be read (%j) contributes nothing',
  async (manifest) => {
    const { config } = await load(manifest, { extra: { app: { postHogKey: 'key' } } });
    expect(config).toEqual({ postHogKey: 'key' });
  },
);

test('a bundle finds in its manifest the settings that its build collected from the environment', async () => {
  const built = await load(null, null, { NORVO_BUILD_VARIANT: ' orlet ', NORVO_CLOUD_CN_URL: '' });
  const buildSettings = built.collectBuildSettings();
  expect(buildSettings).toEqual({ NORVO_BUILD_VARIANT: 'orlet' });

  vi.unstubAllEnvs();
  const { buildSetting } = await load(null, JSON.stringify({ extra: { buildSettings } }));
  expect([buildSetting('NORVO_BUILD_VARIANT'), buildSetting('NORVO_CLOUD_CN_URL')]).toEqual(['orlet', '']);
});
