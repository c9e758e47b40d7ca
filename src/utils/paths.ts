/** Machine paths as people read and write them. They come from every system, so both separators count. */

/** A path inside the home directory begins with "~"; any other stays as it is. */
export function formatPathRelativeToHome(path: string, home: string | null | undefined): string {
  if (!home) return path;
  const from = normalizeForCompare(home);
  const to = normalizeForCompare(path);
  if (to === from) return '~';
  return to.startsWith(`${from}/`) ? `~${to.slice(from.length)}` : path;
}

/** The inverse: a leading "~" stands for the home directory of the machine. */
export function resolveAbsolutePath(path: string, home: string | null | undefined): string {
  if (!home) return path;
  // A home at the very root has nothing left without its separator.
  if (path === '~') return trimTrailingSeparator(home) || home;
  return /^~[\\/]/.test(path) ? joinPathForHome(home, path.slice(2)) : path;
}

/** A path inside the session's working directory, seen from there. */
export function resolvePath(path: string, root: { path: string } | null | undefined): string {
  if (!root?.path || !path.toLowerCase().startsWith(root.path.toLowerCase())) return path;
  const rest = path.slice(root.path.length);
  if (rest && !rest.startsWith('/')) return path;
  return rest.slice(1) || '<root>';
}

/** Windows writes "\\?\" before paths that it takes literally; people leave it out. */
export function stripWindowsVerbatimPrefix(path: string): string {
  const rest = /^[\\/]{2}[?.][\\/](.*)$/s.exec(path)?.[1];
  if (rest === undefined) return path;
  if (/^UNC[\\/]/i.test(rest)) return (path.startsWith('/') ? '//' : '\\\\') + rest.slice('UNC/'.length);
  return /^[A-Z]:([\\/]|$)/i.test(rest) ? rest : path;
}

function normalizeForCompare(path: string): string {
  return path.replaceAll('\\', '/').replace(/\/+$/, '');
}

function joinPathForHome(home: string, rest: string): string {
  const separator = separatorForHome(home);
  return trimTrailingSeparator(home) + separator + rest.replace(/[\\/]+/g, separator);
}

function separatorForHome(home: string): '/' | '\\' {
  return home.lastIndexOf('\\') > home.lastIndexOf('/') ? '\\' : '/';
}

function trimTrailingSeparator(path: string): string {
  return path.replace(/[\\/]$/, '');
}
