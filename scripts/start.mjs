/** `npm start`: everything that it takes to use the app in a browser on this machine. */
import { spawn } from 'node:child_process';
import { ensurePackages } from './packages.mjs';
import { buildWeb, WEB_FOLDER } from './webBuild.mjs';

try {
  ensurePackages();
  buildWeb();
} catch (error) {
  console.error(error.message);
  process.exit(1);
}

const platform = spawn(
  process.execPath,
  ['--import', 'tsx', 'local-platform/main.ts', '--web', WEB_FOLDER, ...process.argv.slice(2)],
  { stdio: 'inherit' },
);
// Ctrl+C reaches the platform too (same terminal); this process only waits for its end.
process.on('SIGINT', () => {});
process.on('SIGTERM', () => platform.kill('SIGTERM'));
platform.on('exit', (code) => process.exit(code ?? 0));
