/** The configuration of this build for the native projects and the bundler. The build variable selects the variant. */
import type { ExpoConfig } from 'expo/config';
import type { ConfigPlugin } from 'expo/config-plugins';
import { withBackgroundModes } from '../plugins/backgroundModes';
import { withHttpRules } from '../plugins/httpRules';
import { withKeptActivity } from '../plugins/keptActivity';
import { withKeptSettings } from '../plugins/keptSettings';
import { withLiveKit } from '../plugins/liveKitSetup';
import { type PermissionReason, withPermissionReasons } from '../plugins/permissionReasons';
import { withReleaseSigning } from '../plugins/releaseSigning';
import { withVisibleApps } from '../plugins/visibleApps';
import { GENERATED_BRANDING, WINDOW_TITLE } from '../src/config/branding';
import { buildSetting, collectBuildSettings } from '../src/config/buildSettings';
import { buildVariant, NORVO_BUILD_VARIANT } from '../src/config/buildVariant';
import { currentEdition } from '../src/config/editions';
import { DEVICE_CONNECTORS_AVAILABLE } from '../src/sync/inbox/device/capabilities';
import { SUPPORTED_LANGUAGE_CODES } from '../src/text/languageCodes';

const { shortName } = GENERATED_BRANDING.get(NORVO_BUILD_VARIANT || 'standard') ?? { shortName: 'Norvo' };
const applicationId = `app.norvo.${buildVariant.id === 'standard' ? 'client' : buildVariant.id}`;
const otaUrl = buildSetting('NORVO_OTA_URL');

const ICON_BACKGROUND = '#1C1C1E';
const ICON_FOREGROUND = './src/assets/app-icon-foreground.png';

/** An edition that asks for its server's address accepts http://, which both systems refuse by default. */
const asksForServer = currentEdition.client.serverUrlPolicy === 'ask-on-first-run';
const HTTP_INFO_PLIST = {
  // Must be the only key: beside NSAllowsLocalNetworking, iOS ignores it.
  NSAppTransportSecurity: { NSAllowsArbitraryLoads: true },
};

/** Stores take a build only with a higher number than the one before. */
const buildNumber = buildSetting('NORVO_BUILD_NUMBER') || '1';
if (!/^[1-9]\d{0,8}$/.test(buildNumber))
  throw new Error('NORVO_BUILD_NUMBER must be a whole number from 1 on');

/**
 * The app encrypts with published standard algorithms only. The App Store wants a declaration of these where it sells the
 * app in France, and gives a code for it.
 */
const encryptionCode = buildSetting('NORVO_EXPORT_COMPLIANCE_CODE');
const ENCRYPTION_INFO_PLIST = {
  ITSAppUsesNonExemptEncryption: encryptionCode !== '',
  ...(encryptionCode && { ITSEncryptionExportComplianceCode: encryptionCode }),
};

/**
 * Permissions that the template or a library declares, but the app never requests. Up to Android 9, the camera requests
 * access to the storage.
 */
const UNUSED_PERMISSIONS = [
  'READ_PHONE_STATE',
  'SYSTEM_ALERT_WINDOW',
  'READ_EXTERNAL_STORAGE',
  // The search for boxes needs the location up to Android 11 only, for which its plugin declares it in another form.
  ...(DEVICE_CONNECTORS_AVAILABLE ? [] : ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION']),
];

/**
 * A build without the phone's abilities must not declare permissions for them. So package.json also excludes their
 * libraries, each of which adds permissions as soon as it is linked.
 */
const PHONE_ABILITIES_PERMISSIONS: readonly PermissionReason[] = [
  'NSCalendarsFullAccessUsageDescription',
  'NSRemindersFullAccessUsageDescription',
  'NSContactsUsageDescription',
  'NSLocationWhenInUseUsageDescription',
];

const IOS_PERMISSIONS: readonly PermissionReason[] = [
  'NSBluetoothAlwaysUsageDescription',
  'NSCameraUsageDescription',
  'NSMicrophoneUsageDescription',
  'NSPhotoLibraryUsageDescription',
  // The share sheet offers to save an image to the photo library, and crashes an app that doesn't declare a reason.
  'NSPhotoLibraryAddUsageDescription',
  ...(asksForServer ? (['NSLocalNetworkUsageDescription'] as const) : []),
  ...(DEVICE_CONNECTORS_AVAILABLE ? PHONE_ABILITIES_PERMISSIONS : []),
];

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
    buildNumber,
    appleTeamId: buildSetting('NORVO_APPLE_TEAM_ID') || undefined,
    supportsTablet: true,
    infoPlist: {
      ...ENCRYPTION_INFO_PLIST,
      ...(asksForServer && HTTP_INFO_PLIST),
    },
  },
  android: {
    package: applicationId,
    versionCode: Number(buildNumber),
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
    'expo-camera',
    'expo-font',
    'expo-image-picker',
    // Without these, iOS takes the app for an English one, in which its own dialogs then speak too.
    ['expo-localization', { supportedLocales: { ios: SUPPORTED_LANGUAGE_CODES } }],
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
      },
    ],
    // Only the recorder is used, and on Android the service that keeps a call going. No files are decoded.
    [
      'react-native-audio-api',
      {
        iosBackgroundMode: false,
        androidFSTypes: ['microphone'],
        androidPermissions: ['FOREGROUND_SERVICE', 'FOREGROUND_SERVICE_MICROPHONE'],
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

const ownPlugins: readonly ConfigPlugin[] = [
  // A call goes on while the user looks at another app.
  (project) => withBackgroundModes(project, ['audio']),
  (project) => withKeptSettings(project, { settings: collectBuildSettings(), needsServer: !asksForServer }),
  withKeptActivity,
  withLiveKit,
  withReleaseSigning,
  withVisibleApps,
  (project) => withHttpRules(project, { isEverywhere: asksForServer }),
  (project) => withPermissionReasons(project, IOS_PERMISSIONS),
];

export default ownPlugins.reduce((project, withChange) => withChange(project), config);
