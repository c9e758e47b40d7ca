/**
 * Keeps a web build in dist/web-live up to date while people work:  node scripts/watchWeb.mjs
 * Tests and scripts run against it with E2E_WEB_FOLDER=dist/web-live, and then build nothing themselves. It isn't
 * minified, and files of earlier builds stay, so that a page that is open can still load its parts.
 */
import { existsSync, mkdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { rspack } from '@rspack/core';
import { liveState } from './webBuild.mjs';
import { webConfig } from './webConfig.mjs';

const FOLDER = 'dist/web-live';
mkdirSync(FOLDER, { recursive: true });
const STATE = liveState(FOLDER);

const config = webConfig(FOLDER);
config.output.clean = false;
// An incremental build could leave a module with another name for an export than its importers have.
config.optimization = { minimize: false, mangleExports: false };
config.module.parser = { javascript: { exportsPresence: 'warn' } };

// A module that doesn't exist yet doesn't stop the build: it is empty until its file appears.
const awaited = new Map();
const isWritten = (path) =>
  existsSync(path) ||
  config.resolve.extensions.some((end) => existsSync(path + end) || existsSync(`${path}/index${end}`));
config.externals = async ({ request, context, contextInfo }) => {
  if (!/^(@|\.\.?)\//.test(request) || context.includes('node_modules')) return undefined;
  const path = request.startsWith('@/') ? resolve('src', request.slice(2)) : resolve(context, request);
  if (isWritten(path)) return undefined;
  awaited.set(path, contextInfo.issuer);
  return 'var {}';
};
setInterval(() => {
  for (const [path, importer] of awaited) {
    if (!isWritten(path)) continue;
    awaited.delete(path);
    if (existsSync(importer)) utimesSync(importer, new Date(), new Date());
  }
}, 2000);

rmSync(FOLDER, { recursive: true, force: true });
const compiler = rspack(config);
let finished = 0;
const report = (state) => writeFileSync(STATE, JSON.stringify({ finished, ...state }));
report({ building: true });
compiler.hooks.invalid.tap('report', () => report({ building: true }));
compiler.watch({ aggregateTimeout: 1500, ignored: /node_modules|\.test\.tsx?$/ }, (error, stats) => {
  const failure = error ? String(error) : stats.hasErrors() ? stats.toString('errors-only') : undefined;
  finished++;
  report({ building: false, failure });
  console.log(new Date().toISOString(), failure ?? `built in ${stats.endTime - stats.startTime} ms`);
});
process.on('exit', () => rmSync(STATE, { force: true }));
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit());
