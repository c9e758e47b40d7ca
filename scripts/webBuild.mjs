/** Builds the web app into dist/web, or keeps the existing build when none of its inputs has changed. */
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { promisify } from 'node:util';

/** Separate folders let several builds and test runs work at the same time. */
export const WEB_FOLDER = process.env.E2E_WEB_FOLDER ?? 'dist/web';
const STAMP = `${WEB_FOLDER}.sources`;
const INPUTS = [
  'src',
  'public',
  'patches',
  'app.config.ts',
  'scripts/appConfig.ts',
  'babel.config.js',
  'scripts/webConfig.mjs',
  'scripts/esModules.cjs',
  'scripts/withoutHead.mjs',
  'package-lock.json',
];

/** The file in which scripts/watchWeb.mjs reports the state of a build. */
export const liveState = (folder) => `${folder}.live.json`;

export async function buildWeb() {
  if (existsSync(liveState(WEB_FOLDER))) return waitForLiveBuild();
  const sources = hashInputs();
  if (existsSync(STAMP) && readFileSync(STAMP, 'utf8') === sources) return;
  console.log('Building the web app …');
  rmSync(STAMP, { force: true });
  // Imported here, because the scripts start before the packages are installed.
  const { rspack } = await import('@rspack/core');
  const { webConfig } = await import('./webConfig.mjs');
  const stats = await promisify(rspack)(webConfig(WEB_FOLDER));
  if (stats.hasErrors()) throw new Error(`The web app could not be built:\n${stats.toString('errors-only')}`);
  if (stats.hasWarnings()) console.warn(stats.toString('errors-warnings'));
  writeFileSync(STAMP, sources);
}

async function waitForLiveBuild() {
  const read = () =>
    JSON.parse(readFileSync(liveState(WEB_FOLDER), 'utf8') || '{"building":true,"finished":0}');
  let state = read();
  // While others keep changing files, only the second build to finish from now on is sure to contain our changes.
  const enough = state.finished + 2;
  while (state.building && state.finished < enough) {
    await pause(300);
    state = read();
  }
  if (state.failure)
    console.warn(`The newest sources can't be built, so the build before them is used:\n${state.failure}`);
}

function hashInputs() {
  const hash = createHash('sha256');
  const add = (path) => {
    if (!existsSync(path) || /\.test\.tsx?$/.test(path)) return;
    hash.update(path).update(readFileSync(path));
  };
  for (const input of INPUTS) {
    if (!existsSync(input)) continue;
    if (input.includes('.')) add(input);
    else
      for (const entry of readdirSync(input, { recursive: true, withFileTypes: true }).sort(byPath))
        if (entry.isFile()) add(join(entry.parentPath, entry.name));
  }
  // Build settings are part of the bundle too.
  for (const [name, value] of Object.entries(process.env).sort())
    if (name.startsWith('NORVO_') && name !== 'NORVO_CHROMIUM') hash.update(`${name}=${value}`);
  return hash.digest('hex');
}

function byPath(a, b) {
  return join(a.parentPath, a.name) < join(b.parentPath, b.name) ? -1 : 1;
}
