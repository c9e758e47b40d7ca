import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';
import { expo } from '../package.json';
import { DEVICE_CONNECTORS_AVAILABLE } from '../src/sync/inbox/device/capabilities';
import { setUpInAppDelegate, setUpInMainApplication } from './liveKitSetup';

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

test('the settings for push notifications and analytics are part of the configuration', async () => {
  const config = await configWith({ NORVO_GOOGLE_SERVICES_FILE: './push.json', NORVO_ANALYTICS_KEY: 'key' });
  expect([config.android?.googleServicesFile, config.extra?.app.postHogKey]).toEqual(['./push.json', 'key']);
});

test("the libraries for a phone's abilities are linked only when the app offers these", () => {
  const libraries = ['expo-calendar', 'expo-contacts', 'expo-location'];
  const { ios, android } = expo.autolinking;
  expect(android.exclude).toEqual(expect.arrayContaining(libraries));
  expect(libraries.filter((name) => !ios.exclude.includes(name))).toEqual(
    DEVICE_CONNECTORS_AVAILABLE ? libraries : [],
  );
});

test('the app has an icon, and every image that the configuration names exists', async () => {
  const config = await configWith({});
  const images = JSON.stringify(config).match(/[^"]+\.png/g) ?? [];
  expect(images).toContain(config.icon);
  expect(images.filter((path) => !existsSync(path))).toEqual([]);
});

test.each([
  [
    'android/app/src/main/java/com/helloworld/MainApplication.kt',
    setUpInMainApplication,
    /^import com\.livekit\.reactnative\.LiveKitReactNative$[\s\S]*onCreate\(\) \{\s+super\.onCreate\(\)\s+LiveKitReactNative\.setup\(this\)\n/m,
  ],
  [
    'ios/HelloWorld/AppDelegate.swift',
    setUpInAppDelegate,
    /^import livekit_react_native$[\s\S]*\) -> Bool \{\s+LivekitReactNative\.setup\(\)\n/m,
  ],
])('calls are set up first in %s', (file, setUp, first) => {
  const template = execFileSync('tar', ['-xzOf', 'node_modules/expo/template.tgz', `package/${file}`], {
    encoding: 'utf8',
  });
  const changed = setUp(template);
  expect(changed).toMatch(first);
  expect(setUp(changed)).toBe(changed);
});
