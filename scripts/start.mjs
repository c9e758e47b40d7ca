/** `npm start`: starts everything that the app needs to run in a browser on this machine. */
import { spawn } from 'node:child_process';
import { ensurePackages } from './packages.mjs';
import { buildWeb, WEB_FOLDER } from './webBuild.mjs';

try {
  ensurePackages();
  await buildWeb();
} catch (error) {
  console.error(error.message);
  process.exit(1);
}

const platform = spawn(
  process.execPath,
  ['--import', 'tsx', 'local-platform/main.ts', '--web', WEB_FOLDER, ...process.argv.slice(2)],
  { stdio: 'inherit' },
);
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => platform.kill(signal));
platform.on('exit', (code) => process.exit(code ?? 0));
