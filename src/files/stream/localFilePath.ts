/** Paths of a session's files on this device. */

/** "C:\notes" or "\\server\notes". Elsewhere, a backslash belongs to the name. */
const WINDOWS_PATH = /^(?:[A-Za-z]:[\\/]|\\\\)/;

/** Without a slash, `dir` is empty. */
export function splitParent(path: string): { dir: string; name: string } {
  const slash = lastSlash(path);
  const dir = path.slice(0, Math.max(0, slash));
  // Without its slash, "C:" is another folder than "C:\".
  const isRoot = slash === 0 || /^[A-Za-z]:$/.test(dir);
  return { dir: isRoot ? path.slice(0, slash + 1) : dir, name: path.slice(slash + 1) };
}

/** Resolves a path relative to the file. An absolute path stays as it is. */
export function besideFile(path: string, relative: string, { isWindows }: { isWindows: boolean }): string {
  const isAbsolute = relative.startsWith('/') || WINDOWS_PATH.test(relative);
  return isAbsolute ? relative : path.slice(0, lastSlash(path, isWindows) + 1) + relative;
}

/** Joins a folder and the name of something in it. */
export function inFolder(folder: string, name: string): string {
  return `${folder.replace(/[\\/]+$/, '')}/${name}`;
}

/** Relative paths don't show whether they are of Windows. */
function lastSlash(path: string, isWindows = WINDOWS_PATH.test(path)): number {
  const slash = path.lastIndexOf('/');
  return isWindows ? Math.max(slash, path.lastIndexOf('\\')) : slash;
}

/** Without a working directory, a relative path stays as it is. */
export function absoluteLocalPath(path: string, workingDirectory?: string): string {
  if (!workingDirectory || /^[/~]/.test(path) || WINDOWS_PATH.test(path)) return path;
  return `${workingDirectory.replace(/[\\/]+$/, '')}/${path.replace(/^\.\//, '')}`;
}
