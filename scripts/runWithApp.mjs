/** Builds the web app and runs a TypeScript file that drives it in Chromium:  node scripts/runWithApp.mjs FILE ARGUMENT… */
import { spawnSync } from 'node:child_process';
import { ensureChromium } from './chromium.mjs';
import { ensurePackages } from './packages.mjs';
import { buildWeb } from './webBuild.mjs';

try {
  ensurePackages();
  process.env.NORVO_CHROMIUM = ensureChromium();
  await buildWeb();
} catch (error) {
  console.error(error.message);
  process.exit(1);
}
const { status } = spawnSync(process.execPath, ['--import', 'tsx', ...process.argv.slice(2)], {
  stdio: 'inherit',
});
process.exit(status ?? 1);
