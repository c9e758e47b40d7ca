/** The paths of a directory picker, which shows the folders below a machine's home directory as seen from there. */

/** The home directory itself. */
export const HOME = '.';

/** A path outside the home directory can't be shown, and gives the home directory itself. */
export function relativeToHome(path: string, homeDir: string | null | undefined): string {
  const [folder, home] = [foldSeparators(path), foldSeparators(homeDir ?? '')];
  return home && folder.startsWith(`${home}/`) ? folder.slice(home.length + 1) : HOME;
}

/** Null for the home directory. */
export function parentRelativePath(path: string): string | null {
  const folder = path.replace(/\/+$/, '');
  if (!folder || folder === HOME) return null;
  const end = folder.lastIndexOf('/');
  return end > 0 ? folder.slice(0, end) : HOME;
}

export function joinAbsolutePath(base: string, name: string): string {
  const separator = base.lastIndexOf('\\') > base.lastIndexOf('/') ? '\\' : '/';
  return `${base.replace(/[\\/]$/, '')}${separator}${name}`;
}

export function isValidNewDirectoryName(name: string): boolean {
  return !['', '.', '..'].includes(name.trim()) && !/[\\/]/.test(name);
}

function foldSeparators(path: string): string {
  return path.replaceAll('\\', '/').replace(/\/+$/, '');
}
