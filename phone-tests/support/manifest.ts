/** The manifest that a build carries. As on a phone, it is the only place where the app finds its build settings. */
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import type { BuildSettingName } from '@/config/buildSettings';
import { outside } from './outside';

/** A test adds its own before it starts the app. */
export const buildSettings: Partial<Record<BuildSettingName, string>> = {};

/** In a process of its own: the configuration shares modules with the app, which read the manifest as they load. */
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
