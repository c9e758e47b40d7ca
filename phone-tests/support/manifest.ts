/** The manifest of a build. As on a phone, the app finds its build settings only there. */
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import type { BuildSettingName } from '@/config/buildSettings';
import { outside } from './outside';

/** A test adds its own settings before it starts the app. */
export const buildSettings: Partial<Record<BuildSettingName, string>> = {};

/**
 * Runs in a process of its own: the configuration shares modules with the app, which read the manifest while they load.
 */
export function buildManifest(): unknown {
  const script = "JSON.stringify(require('./scripts/appConfig').default)";
  return JSON.parse(
    execFileSync(process.execPath, ['--require', 'tsx/cjs', '--print', script], {
      cwd: join(__dirname, '../..'),
      env: { ...process.env, NORVO_PELLU_SERVER_URL: outside.platform.url, ...buildSettings },
      encoding: 'utf8',
    }),
  );
}
