/** The project that a folder belongs to, so that work in one repository shows together. */
import { foldHomePrefix } from './locationLabels';

export type WorkspaceRoot = {
  /** Its folder as seen from the home directory. */
  repoKey: string;
  repoLabel: string;
  repoName: string;
  /** As the machine writes it; null for a thread that runs on another machine. */
  repoOpenPath: string | null;
  /** It stands for all work that belongs to no project. */
  isGeneralFallback: boolean;
};

type HomeDir = string | null | undefined;

export const GENERAL_WORKSPACE_KEY = '__general__';
/** Shown in every language. */
export const GENERAL_WORKSPACE_LABEL = '通用对话';

const GENERAL_ROOT: WorkspaceRoot = {
  repoKey: GENERAL_WORKSPACE_KEY,
  repoLabel: GENERAL_WORKSPACE_LABEL,
  repoName: GENERAL_WORKSPACE_LABEL,
  repoOpenPath: null,
  isGeneralFallback: true,
};

const TEMPORARY_FOLDER = /^(?:\/private)?\/(?:tmp|var\/folders)(?:\/|$)/i;
/** The host's own folders. */
const PRODUCT_FOLDER = /^~\/\.[\w-]*norvo[\w.-]*(?:\/|$)/i;
/** Where the host lays the worktrees of a repository: inside it. */
const INNER_WORKTREE = /\/\.norvo(?:-[\w.-]*)?\/worktrees\/[^/]+.*$/;
/** Worktrees beside the repository are named after it. */
const SIBLING_WORKTREE = /-(?:wt|rel)-[\w.-]+$/;

export function foldWorkspaceHome(path: string | null | undefined, homeDir?: HomeDir): string {
  return foldHomePrefix(path ?? '', homeDir).replaceAll('\\', '/');
}

export function isInternalOrNoiseWorkspacePath(path: string | null | undefined, homeDir?: HomeDir): boolean {
  const written = withoutEnd(path ?? '');
  const folded = foldWorkspaceHome(written, homeDir);
  return (
    folded === '' ||
    folded === '~' ||
    [written, folded].some((form) => TEMPORARY_FOLDER.test(form)) ||
    PRODUCT_FOLDER.test(folded)
  );
}

export function repoShortNameFromPath(path: string): string {
  return withoutEnd(path).split(/[\\/]/).at(-1) ?? '';
}

export function resolveCanonicalWorkspaceRoot({
  workdir,
  machine,
  homeDir,
}: {
  workdir?: string | null;
  machine?: string | null;
  homeDir?: HomeDir;
}): WorkspaceRoot {
  const folder = withoutEnd(workdir ?? '');
  if (isInternalOrNoiseWorkspacePath(folder, homeDir)) return GENERAL_ROOT;
  return rootOf(foldWorkspaceHome(folder, homeDir), machine?.trim() ? null : folder);
}

/** A worktree counts as its repository. */
export function coalesceProgressRepoRoot(root: WorkspaceRoot): WorkspaceRoot {
  if (root.isGeneralFallback) return root;
  const repoKey = withoutWorktree(root.repoKey);
  if (repoKey === root.repoKey) return root;
  return rootOf(repoKey, root.repoOpenPath === null ? null : withoutWorktree(root.repoOpenPath));
}

function rootOf(repoKey: string, repoOpenPath: string | null): WorkspaceRoot {
  const repoName = repoShortNameFromPath(repoKey) || repoKey;
  return { repoKey, repoLabel: repoKey, repoName, repoOpenPath, isGeneralFallback: false };
}

function withoutWorktree(path: string): string {
  return path.replace(INNER_WORKTREE, '').replace(SIBLING_WORKTREE, '');
}

/** Removes white space around the path, and separators at its end. */
export function withoutEnd(path: string): string {
  return path.trim().replace(/[\\/]+$/, '');
}
