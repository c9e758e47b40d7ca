/** Installs the project's packages when they are missing or older than the lock file. Works with Node.js alone. */
import { spawnSync } from 'node:child_process';
import { statSync } from 'node:fs';

/** npm writes this file when an installation is complete. */
const INSTALLED = 'node_modules/.package-lock.json';

export function ensurePackages() {
  if (changedAt(INSTALLED) >= changedAt('package-lock.json')) return;
  console.log('Installing packages …');
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) throw new Error('The packages could not be installed (see above).');
}

function changedAt(file) {
  return statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;
}
