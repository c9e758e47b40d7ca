import { lstatSync, mkdirSync, realpathSync } from 'node:fs';
import { dirname, join, relative, resolve, sep } from 'node:path';
import { OperationError } from '../../contract';

/** The one folder in which the machine keeps its real files: its home directory. No path leads out of it. */
export class MachineFolder {
  readonly root: string;

  constructor(folder: string) {
    mkdirSync(folder, { recursive: true });
    this.root = realpathSync(folder);
  }

  /** The absolute form of a path, which may begin with "~" or be relative to a folder of the machine. */
  resolve(path: string, from = this.root): string {
    const home = path === '~' || path.startsWith('~/');
    const absolute = home ? join(this.root, path.slice(1)) : resolve(from, path);
    if (!this.#holds(absolute) || !this.#holds(realpathSync(existingPart(absolute)))) {
      throw new OperationError(`${path} lies outside this machine's folder`);
    }
    return absolute;
  }

  /** A path as clients write it: relative to a folder, with "." for the folder itself. */
  relative(path: string, from = this.root): string {
    return relative(from, path) || '.';
  }

  #holds(path: string): boolean {
    return path === this.root || path.startsWith(this.root + sep);
  }
}

/** Follows links in the part of a path that exists. The rest can't lead anywhere yet. */
function existingPart(path: string): string {
  return lstatSync(path, { throwIfNoEntry: false }) ? path : existingPart(dirname(path));
}
