/**
 * Settings that are fixed when the app is built. Node reads them from its environment; a bundle finds
 * the same values in its manifest, under `extra.buildSettings`.
 */
import { runningManifest } from '@/platform/appManifest';
import { readManifestExtra } from './manifestExtra';

const BUILD_SETTING_NAMES = [
  'NORVO_BUILD_VARIANT',
  'NORVO_PELLU_SERVER_URL',
  'NORVO_PRESET_SERVER_URL',
  'NORVO_CLOUD_CN_URL',
  'NORVO_CLOUD_GLOBAL_URL',
  'NORVO_LOCKED_MODEL_HOST',
  'NORVO_RETIRED_SERVER_HOST',
  // Where the deployment keeps its files: a link to this domain is a file.
  'NORVO_FILE_STORAGE_DOMAIN',
  // Offers hosted machines where the edition doesn't: "on".
  'NORVO_HOSTED_MACHINES',
  'NORVO_HOSTED_SITE_DOMAIN',
  'NORVO_OTA_URL',
  'NORVO_PUSH_PROJECT_ID',
  // The path of google-services.json. Without it Android gets no push token.
  'NORVO_GOOGLE_SERVICES_FILE',
  'NORVO_CLIENT_CONFIG_PUBLIC_KEY',
  // The web host that the codes on agent boxes link to.
  'NORVO_ORLET_SETUP_HOST',
  // The outside speech service that transcribes dictation when the server can't. Without it there is no such fallback.
  'NORVO_SPEECH_SERVICE_URL',
  // Origins of what the browser pane uses: the search engine, and the service that has the icons of websites.
  'NORVO_WEB_SEARCH_URL',
  'NORVO_FAVICON_URL',
  'NORVO_ANALYTICS_KEY',
  'NORVO_ANALYTICS_URL',
  // The operator's filing number in China, which the app has to show.
  'NORVO_ICP_FILING',
  // For releases in the stores. The environment variables for Android's key are not listed, so that they stay out of the
  // app: see plugins/releaseSigning.ts.
  'NORVO_BUILD_NUMBER',
  'NORVO_APPLE_TEAM_ID',
  'NORVO_EXPORT_COMPLIANCE_CODE',
] as const;

export type BuildSettingName = (typeof BUILD_SETTING_NAMES)[number];

const fromManifest = readManifestExtra(runningManifest(), 'buildSettings');

/** Trimmed; empty when the build doesn't set it. */
export function buildSetting(name: BuildSettingName): string {
  const value = process.env[name] ?? fromManifest[name];
  return typeof value === 'string' ? value.trim() : '';
}

/** What the manifest carries as `extra.buildSettings`. */
export function collectBuildSettings(): Partial<Record<BuildSettingName, string>> {
  return Object.fromEntries(
    BUILD_SETTING_NAMES.map((name) => [name, buildSetting(name)]).filter(([, value]) => value),
  );
}
