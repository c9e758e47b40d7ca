/** The free-form app configuration that the manifest carries: server address, analytics key, WeChat registration. */
import { embeddedManifest, runningManifest } from '@/platform/appManifest';
import { buildSetting } from './buildSettings';
import { readManifestExtra } from './manifestExtra';

export type AppConfig = Record<string, unknown>;

export function loadAppConfig(): AppConfig {
  const merged = {
    ...readManifestExtra(embeddedManifest(), 'app'),
    ...readManifestExtra(runningManifest(), 'app'),
  };
  const serverUrl = buildSetting('NORVO_PELLU_SERVER_URL');
  return serverUrl ? { ...merged, serverUrl } : merged;
}

export const config = loadAppConfig();
