/** Installs the programs that the checks need besides npm's packages. Works with Node.js alone. */
import { spawnSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Installs the packages with apt. Returns null once they are installed, and otherwise the reason why they are not. */
export function installDebianPackages(names) {
  if (process.platform !== 'linux') return 'this is not Linux';
  if (!findProgram(['apt-get'])) return 'this system has no apt-get';
  if (process.getuid() !== 0) return 'only root can install packages';
  console.log(`Installing ${names.join(', ')} …`);
  apt('update');
  return apt('install', '-y', '--no-install-recommends', ...names) ? null : 'apt-get failed (see above)';
}

/** Returns the path of the first of these programs that is on PATH, or null. */
export function findProgram(names) {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(isExecutable) ?? null;
}

function apt(...args) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  return spawnSync('apt-get', args, { env, stdio: ['ignore', 'ignore', 'inherit'] }).status === 0;
}

function isExecutable(path) {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
