/** The files that agents and their tools make or name. */
import { resolveAbsolutePath } from '@/utils/paths';

/** From the root, a drive or a computer of the network. */
const ABSOLUTE_PATH = /^(?:\/|[A-Za-z]:[\\/]|\\\\)/;

/** The absolute form of a path as an agent wrote it; null for a relative one while the workspace is unknown. */
export function resolveOutputFilePath(
  path: string,
  workspacePath?: string | null,
  homeDir?: string | null,
): string | null {
  if (ABSOLUTE_PATH.test(path)) return path;
  if (homeDir && /^~[\\/]/.test(path)) return resolveAbsolutePath(path, homeDir);
  if (!workspacePath) return null;
  return `${workspacePath.replace(/[\\/]+$/, '')}/${path.replace(/^\.[\\/]/, '')}`;
}
