import { existsSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';

async function configWith(settings: Record<string, string>) {
  for (const [name, value] of Object.entries(settings)) vi.stubEnv(name, value);
  vi.resetModules();
  return (await import('./appConfig')).default;
}

afterEach(() => {
  vi.unstubAllEnvs();
});

test.each([
  ['standard', false],
  ['tulv', true],
])('%s may reach a server over http://: %s', async (variant, allowed) => {
  const { ios, plugins } = await configWith({ NORVO_BUILD_VARIANT: variant });
  expect(plugins).toContainEqual(['expo-build-properties', { android: { usesCleartextTraffic: allowed } }]);
  expect(ios?.infoPlist?.NSAppTransportSecurity).toEqual(
    allowed ? { NSAllowsArbitraryLoads: true } : undefined,
  );
  expect(Boolean(ios?.infoPlist?.NSLocalNetworkUsageDescription)).toBe(allowed);
});

test('the settings for push and analytics reach their places', async () => {
  const config = await configWith({ NORVO_GOOGLE_SERVICES_FILE: './push.json', NORVO_ANALYTICS_KEY: 'key' });
  expect([config.android?.googleServicesFile, config.extra?.app.postHogKey]).toEqual(['./push.json', 'key']);
});

test('the app has an icon, and every image that the configuration names exists', async () => {
  const config = await configWith({});
  const images = JSON.stringify(config).match(/[^"]+\.png/g) ?? [];
  expect(images).toContain(config.icon);
  expect(images.filter((path) => !existsSync(path))).toEqual([]);
});
