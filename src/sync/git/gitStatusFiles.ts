/** The changed files of the folder in which a session works. */

import { refusalError } from '@/utils/rpcError';
import { sessionBash } from '../ops/sessionFiles';
import { storage } from '../store/storage';
import {
  type GitStatusEntry,
  type GitStatusSummary,
  getCurrentBranchV2,
  isStagedChange,
  isWorkingTreeChange,
  parseStatusSummaryV2,
} from './gitStatusParser';
import { createDiffStatsMap, type DiffStats, parseNumStat } from './numStatParser';

export type GitFileStatus = 'modified' | 'added' | 'deleted' | 'renamed' | 'untracked';

export type GitStatusFile = {
  fileName: string;
  /** The folder of the file; empty at the top of the working directory. */
  filePath: string;
  /** Relative to the working directory. */
  fullPath: string;
  status: GitFileStatus;
  isStaged: boolean;
  linesAdded: number;
  linesRemoved: number;
  /** The path from which a file was renamed or copied. */
  oldPath?: string;
};

export type GitStatusFiles = {
  stagedFiles: GitStatusFile[];
  /** Untracked files come last. */
  unstagedFiles: GitStatusFile[];
  /** Null when the head is detached. */
  branch: string | null;
  totalStaged: number;
  totalUnstaged: number;
};

const TIMEOUT_MS = 10_000;
/** The exit code of a command that did not reach its machine. */
const NEVER_RAN = -1;
const SEPARATOR = '---STAGED---';
const STATUS_COMMAND = 'git status --porcelain=v2 --branch --untracked-files=all';
/** Like the paths of the status, those of the counts are to be relative to the working directory. */
const COUNTS_COMMAND = [
  'git diff --relative --numstat HEAD',
  `echo "${SEPARATOR}"`,
  'git diff --relative --cached --numstat',
].join(' && ');

/** Null when there is no repository. Fails when the machine can't be reached. */
export async function getGitStatusFiles(
  sessionId: string,
  run: typeof sessionBash = sessionBash,
): Promise<GitStatusFiles | null> {
  const cwd = storage.getState().sessions.get(sessionId)?.metadata?.path;
  if (!cwd) return null;
  const status = await run(sessionId, { command: STATUS_COMMAND, cwd, timeout: TIMEOUT_MS });
  if (status.exitCode === NEVER_RAN) throw refusalError(status.error || 'git status failed');
  if (!status.success || status.exitCode !== 0) return null;
  const counting = run(sessionId, { command: COUNTS_COMMAND, cwd, timeout: TIMEOUT_MS });
  // Parsing thousands of files in one task would block the screen, so each step is a task of its own.
  const summary = parseStatusSummaryV2(status.stdout);
  const { success, stdout } = await counting;
  const counts = parseLineCounts(success ? stdout : '');
  await new Promise((resolve) => setTimeout(resolve));
  return parseGitStatusFilesV2(summary, counts);
}

/** By path: the changes since the last commit, and those of them that are staged. */
export type LineCounts = readonly ReadonlyMap<string, DiffStats>[];

export function parseLineCounts(text: string): LineCounts {
  return text
    .split(new RegExp(`^${SEPARATOR}$`, 'm'))
    .map((numstat) => createDiffStatsMap(parseNumStat(numstat)));
}

export function parseGitStatusFilesV2(
  summary: GitStatusSummary,
  [sinceHead, staged]: LineCounts = [],
): GitStatusFiles {
  const stagedFiles = summary.files
    .filter(isStagedChange)
    .map((entry) => fileOf(entry, entry.index, true, staged?.get(entry.path)));
  const unstagedFiles = summary.files
    .filter(isWorkingTreeChange)
    .map((entry) => fileOf(entry, entry.working_dir, false, sinceHead?.get(entry.path)));
  for (const path of summary.not_added) {
    const file = fileOf({ path }, '?', false);
    // A repository inside this one is listed as a folder.
    if (!file.fullPath.endsWith('/')) unstagedFiles.push(file);
  }
  return {
    stagedFiles,
    unstagedFiles,
    branch: getCurrentBranchV2(summary),
    totalStaged: stagedFiles.length,
    totalUnstaged: unstagedFiles.length,
  };
}

function fileOf(
  { path, from }: Pick<GitStatusEntry, 'path' | 'from'>,
  status: string,
  isStaged: boolean,
  stats?: DiffStats,
): GitStatusFile {
  const fullPath = unquoted(path);
  const nameAt = fullPath.lastIndexOf('/') + 1;
  return {
    fileName: fullPath.slice(nameAt) || fullPath,
    filePath: fullPath.slice(0, Math.max(0, nameAt - 1)),
    fullPath,
    status: getFileStatusV2(status),
    isStaged,
    linesAdded: stats?.added ?? 0,
    linesRemoved: stats?.removed ?? 0,
    oldPath: from === undefined ? undefined : unquoted(from),
  };
}

function getFileStatusV2(status: string): GitFileStatus {
  switch (status) {
    case 'A':
      return 'added';
    case 'D':
      return 'deleted';
    case 'R':
    case 'C':
      return 'renamed';
    case '?':
      return 'untracked';
    default:
      return 'modified';
  }
}

const ESCAPES = new Map(
  Object.entries({ a: '\x07', b: '\b', t: '\t', n: '\n', v: '\v', f: '\f', r: '\r', '"': '"', '\\': '\\' }),
);
const UTF8 = new TextDecoder();

/** Git puts a name with special characters in quotes, and writes those as escapes: one for each byte of their UTF-8. */
function unquoted(path: string): string {
  if (!path.startsWith('"')) return path;
  return path.slice(1, -1).replace(/(?:\\[0-7]{3})+|\\./gs, (escapes) => {
    const [first = '', ...more] = escapes.slice(1).split('\\');
    const character = ESCAPES.get(first || '\\');
    return character ?? UTF8.decode(Uint8Array.from([first, ...more], (octal) => Number.parseInt(octal, 8)));
  });
}
