/*
 * Checks the build configuration, which is computed from environment variables while its module
 * loads. The tests that read it therefore set the variables first and then import the module anew.
 * One test instead compares package.json with the switch for the phone's abilities.
 */
import { existsSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';
import { expo } from '../package.json';
import { DEVICE_CONNECTORS_AVAILABLE } from '../src/sync/inbox/device/capabilities';

async function configWith(settings: Record<string, string>) {
  for (const [name, value] of Object.entries(settings)) vi.stubEnv(name, value);
  // Without this, the import would return the module cached by an earlier test, with that test's
  // settings.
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
  const { ios } = await configWith({ NORVO_BUILD_VARIANT: variant });
  expect(ios?.infoPlist?.NSAppTransportSecurity).toEqual(
    allowed ? { NSAllowsArbitraryLoads: true } : undefined,
  );
});

test('the settings for push notifications and analytics are part of the configuration', async () => {
  const config = await configWith({ NORVO_GOOGLE_SERVICES_FILE: './push.json', NORVO_ANALYTICS_KEY: 'key' });
  expect([config.android?.googleServicesFile, config.extra?.app.postHogKey]).toEqual(['./push.json', 'key']);
});

test('a release takes its number from the settings, and no number that a store would refuse', async () => {
  const { ios, android } = await configWith({ NORVO_BUILD_NUMBER: '42' });
  expect([ios?.buildNumber, android?.versionCode]).toEqual(['42', 42]);
  // The check runs during the import, so a bad number rejects the import itself: the dot in 1.2
  // fails the pattern of one to nine digits.
  await expect(configWith({ NORVO_BUILD_NUMBER: '1.2' })).rejects.toThrow('NORVO_BUILD_NUMBER');
});

test("the libraries for a phone's abilities are linked only when the app offers these", () => {
  const libraries = ['expo-calendar', 'expo-contacts', 'expo-location'];
  const { ios, android } = expo.autolinking;
  expect(android.exclude).toEqual(expect.arrayContaining(libraries));
  // The filter leaves the libraries that iOS links, so a list with only some of them fails in
  // either case.
  expect(libraries.filter((name) => !ios.exclude.includes(name))).toEqual(
    DEVICE_CONNECTORS_AVAILABLE ? libraries : [],
  );
});

test('the app has an icon, and every image that the configuration names exists', async () => {
  const config = await configWith({});
  // Searching the serialized form finds images at any depth, including those in plugin options.
  // The paths are relative, so the test has to run in the project's root folder.
  const images = JSON.stringify(config).match(/[^"]+\.png/g) ?? [];
  expect(images).toContain(config.icon);
  expect(images.filter((path) => !existsSync(path))).toEqual([]);
});
