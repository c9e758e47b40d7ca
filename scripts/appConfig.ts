/** The configuration of this build for the native projects and the bundler. The build variable selects the variant. */
import type { ExpoConfig } from 'expo/config';
import { GENERATED_BRANDING, WINDOW_TITLE } from '../src/config/branding';
import { buildSetting, collectBuildSettings } from '../src/config/buildSettings';
import { buildVariant, NORVO_BUILD_VARIANT } from '../src/config/buildVariant';
import { currentEdition } from '../src/config/editions';
import { DEVICE_CONNECTORS_AVAILABLE } from '../src/sync/inbox/device/capabilities';
import { withKeptActivity } from './keptActivity';
import { withLiveKit } from './liveKitSetup';
import { withLoopbackHttp } from './loopbackHttp';

const { shortName } = GENERATED_BRANDING.get(NORVO_BUILD_VARIANT || 'standard') ?? { shortName: 'Norvo' };
const applicationId = `app.norvo.${buildVariant.id === 'standard' ? 'client' : buildVariant.id}`;
const otaUrl = buildSetting('NORVO_OTA_URL');

const ICON_BACKGROUND = '#1C1C1E';
const ICON_FOREGROUND = './src/assets/app-icon-foreground.png';

/** An edition that asks for its server's address accepts http://, which both systems refuse by default. */
const allowsHttp = currentEdition.client.serverUrlPolicy === 'ask-on-first-run';
const HTTP_INFO_PLIST = {
  // Must be the only key: beside NSAllowsLocalNetworking, iOS ignores it.
  NSAppTransportSecurity: { NSAllowsArbitraryLoads: true },
  NSLocalNetworkUsageDescription: 'The app connects to your server, which may be on your local network.',
};

/**
 * Permissions that the template or a library declares, but the app never requests. Up to Android 9, the camera requests
 * access to the storage.
 */
const UNUSED_PERMISSIONS = ['READ_PHONE_STATE', 'SYSTEM_ALERT_WINDOW', 'READ_EXTERNAL_STORAGE'];

/**
 * A build without the phone's abilities must not declare permissions for them. So package.json also excludes their
 * libraries, each of which adds permissions as soon as it is linked.
 */
const PHONE_ABILITIES_INFO_PLIST = {
  NSCalendarsFullAccessUsageDescription: 'Your agents see and add events when you ask them to.',
  NSRemindersFullAccessUsageDescription: 'Your agents see, add and complete reminders when you ask them to.',
  NSContactsUsageDescription: 'Your agents find people among your contacts when you ask them to.',
  NSLocationWhenInUseUsageDescription:
    'Your agents learn where you are when you ask them something about it.',
};

const CAMERA_PURPOSE =
  'The camera reads the QR codes that sign in your devices, and takes photos for your messages.';
const MICROPHONE_PURPOSE = 'The microphone is used when you dictate a message or talk to an agent.';

const config: ExpoConfig = {
  name: shortName,
  slug: `norvo-${buildVariant.id}`,
  version: '1.0.0',
  // A script bundle is only delivered to the app version for whose native code it was built.
  runtimeVersion: { policy: 'appVersion' },
  updates: otaUrl ? { url: otaUrl } : { enabled: false },
  scheme: ['norvo', 'norvo-host', 'pellu'],
  orientation: 'default',
  userInterfaceStyle: 'automatic',
  icon: './src/assets/app-icon.png',
  ios: {
    bundleIdentifier: applicationId,
    supportsTablet: true,
    infoPlist: {
      // A call goes on while the user looks at another app.
      UIBackgroundModes: ['audio'],
      // The share sheet offers to save an image to the photo library, and crashes an app that doesn't declare a reason.
      NSPhotoLibraryAddUsageDescription: 'Images that you save are kept among your photos.',
      ...(allowsHttp && HTTP_INFO_PLIST),
      ...(DEVICE_CONNECTORS_AVAILABLE && PHONE_ABILITIES_INFO_PLIST),
    },
  },
  android: {
    package: applicationId,
    adaptiveIcon: {
      foregroundImage: ICON_FOREGROUND,
      monochromeImage: ICON_FOREGROUND,
      backgroundColor: ICON_BACKGROUND,
    },
    googleServicesFile: buildSetting('NORVO_GOOGLE_SERVICES_FILE') || undefined,
    blockedPermissions: UNUSED_PERMISSIONS.map((name) => `android.permission.${name}`),
  },
  web: { bundler: 'metro', output: 'single', name: WINDOW_TITLE },
  plugins: [
    ['expo-router', { root: 'src/app', asyncRoutes: { web: true, default: 'development' }, sitemap: false }],
    ['expo-build-properties', { android: { usesCleartextTraffic: allowsHttp } }],
    [
      'expo-camera',
      {
        cameraPermission: CAMERA_PURPOSE,
        microphonePermission: MICROPHONE_PURPOSE,
      },
    ],
    'expo-font',
    [
      'expo-image-picker',
      {
        cameraPermission: CAMERA_PURPOSE,
        photosPermission: 'The photos that you choose are added to your message.',
        microphonePermission: MICROPHONE_PURPOSE,
      },
    ],
    'expo-localization',
    [
      'expo-notifications',
      { icon: './src/assets/notification-icon.png', sounds: ['./src/assets/ringtone.wav'] },
    ],
    ['expo-secure-store', { faceIDPermission: false }],
    // Without options the plugin does nothing, and Android's splash screen can't stay visible until the start has
    // ended.
    [
      'expo-splash-screen',
      {
        image: './src/assets/splash-mark.png',
        imageWidth: 64,
        backgroundColor: '#FFFFFF',
        dark: { backgroundColor: '#111113' },
      },
    ],
    [
      'react-native-ble-plx',
      {
        // From Android 12 on, the search for boxes then needs no permission for the location.
        neverForLocation: true,
        bluetoothAlwaysPermission: 'Bluetooth finds the Norvo boxes near you and sets them up.',
      },
    ],
    // Only the recorder is used: nothing plays in the background, and no files are decoded.
    [
      'react-native-audio-api',
      {
        iosBackgroundMode: false,
        androidForegroundService: false,
        androidPermissions: [],
        disableFFmpeg: true,
      },
    ],
  ],
  experiments: { reactCompiler: true },
  extra: {
    app: {
      serverUrl: buildSetting('NORVO_PELLU_SERVER_URL') || undefined,
      postHogKey: buildSetting('NORVO_ANALYTICS_KEY') || undefined,
    },
    buildSettings: collectBuildSettings(),
  },
};

export default withKeptActivity(withLiveKit(allowsHttp ? config : withLoopbackHttp(config)));
