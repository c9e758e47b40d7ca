/** What the native projects and the bundler are told about this build; the build variable chooses the variant. */
import type { ExpoConfig } from 'expo/config';
import { GENERATED_BRANDING, WINDOW_TITLE } from '../src/config/branding';
import { buildSetting, collectBuildSettings } from '../src/config/buildSettings';
import { buildVariant, NORVO_BUILD_VARIANT } from '../src/config/buildVariant';

const { shortName } = GENERATED_BRANDING.get(NORVO_BUILD_VARIANT || 'standard') ?? { shortName: 'Norvo' };
const applicationId = `app.norvo.${buildVariant.id === 'standard' ? 'client' : buildVariant.id}`;
const otaUrl = buildSetting('NORVO_OTA_URL');

const config: ExpoConfig = {
  name: shortName,
  slug: `norvo-${buildVariant.id}`,
  version: '1.0.0',
  // A script bundle is only handed to the version of the app whose native code it was built for.
  runtimeVersion: { policy: 'appVersion' },
  updates: otaUrl ? { url: otaUrl } : { enabled: false },
  scheme: ['norvo', 'norvo-host', 'pellu'],
  orientation: 'default',
  userInterfaceStyle: 'automatic',
  ios: { bundleIdentifier: applicationId, supportsTablet: true },
  android: { package: applicationId },
  web: { bundler: 'metro', output: 'single', name: WINDOW_TITLE },
  plugins: [
    ['expo-router', { root: 'src/app', asyncRoutes: { web: true, default: 'development' }, sitemap: false }],
    [
      'expo-camera',
      {
        cameraPermission: 'The camera reads the QR codes that sign in your devices.',
        recordAudioAndroid: false,
      },
    ],
    'expo-font',
    'expo-localization',
    'expo-notifications',
    'expo-secure-store',
    // Without options the plugin does nothing, and Android's splash can't be held until the start has ended.
    [
      'expo-splash-screen',
      {
        image: './src/assets/splash-mark.png',
        imageWidth: 64,
        backgroundColor: '#FFFFFF',
        dark: { backgroundColor: '#111113' },
      },
    ],
  ],
  experiments: { reactCompiler: true },
  extra: {
    app: { serverUrl: buildSetting('NORVO_PELLU_SERVER_URL') || undefined },
    buildSettings: collectBuildSettings(),
  },
};

export default config;
