/** Builds the web app into dist/web, or keeps the build there when nothing that went into it has changed. */
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

export const WEB_FOLDER = 'dist/web';
const STAMP = 'dist/web.sources';
const INPUTS = [
  'src',
  'public',
  'app.config.ts',
  'scripts/appConfig.ts',
  'babel.config.js',
  'metro.config.js',
  'package-lock.json',
];

export const BUNDLER = 'node_modules/expo/bin/cli';
/** The bundler asks a server for versions and reports its use unless told otherwise. */
export const BUNDLER_ENVIRONMENT = { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' };

export function buildWeb() {
  const sources = hashInputs();
  if (existsSync(STAMP) && readFileSync(STAMP, 'utf8') === sources) return;
  console.log('Building the web app …');
  rmSync(STAMP, { force: true });
  const { status } = spawnSync(
    process.execPath,
    [BUNDLER, 'export', '--platform', 'web', '--output-dir', WEB_FOLDER],
    {
      env: BUNDLER_ENVIRONMENT,
      stdio: ['ignore', process.env.CI ? 'ignore' : 'inherit', 'inherit'],
    },
  );
  if (status !== 0) throw new Error('The web app could not be built (see above).');
  writeFileSync(STAMP, sources);
}

function hashInputs() {
  const hash = createHash('sha256');
  const add = (path) => {
    if (!existsSync(path) || path.endsWith('.test.ts') || path.endsWith('.test.tsx')) return;
    hash.update(path).update(readFileSync(path));
  };
  for (const input of INPUTS) {
    if (!existsSync(input)) continue;
    if (input.includes('.')) add(input);
    else
      for (const entry of readdirSync(input, { recursive: true, withFileTypes: true }).sort(byPath))
        if (entry.isFile()) add(join(entry.parentPath, entry.name));
  }
  // Build settings end up in the bundle too.
  for (const [name, value] of Object.entries(process.env).sort())
    if (name.startsWith('NORVO_')) hash.update(`${name}=${value}`);
  return hash.digest('hex');
}

function byPath(a, b) {
  return join(a.parentPath, a.name) < join(b.parentPath, b.name) ? -1 : 1;
}
