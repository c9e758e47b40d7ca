/** Paths of a session's files on this device. */

/** Without a slash, `dir` is empty. */
export function splitParent(path: string): { dir: string; name: string } {
  const slash = path.lastIndexOf('/');
  return { dir: slash === 0 ? '/' : path.slice(0, Math.max(0, slash)), name: path.slice(slash + 1) };
}

/** Without a working directory, a relative path stays as it is. */
export function absoluteLocalPath(path: string, workingDirectory?: string): string {
  if (!workingDirectory || /^(?:[/~]|[A-Za-z]:[\\/])/.test(path)) return path;
  return `${workingDirectory.replace(/[\\/]+$/, '')}/${path.replace(/^\.\//, '')}`;
}
