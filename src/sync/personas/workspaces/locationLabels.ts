/** Where a thread works, in few words: its machine, and its folder as seen from the home directory. */
import { stripWindowsVerbatimPrefix } from '@/utils/paths';
import type { WobbaRecord } from '../wobbaRecords';

type HomeDir = string | null | undefined;

const DISPLAY_PATH_MAX_CHARS = 30;
const THREAD_PATH_MAX_CHARS = 36;
const PERSONA_PATH_MAX_CHARS = 28;
const PROJECT_PATH_MAX_CHARS = 32;

const USUAL_HOME = /^(?:\/(?:Users|home)\/[^/]+(?=\/|$)|[A-Za-z]:[\\/]Users[\\/][^\\/]+(?=[\\/]|$))/;
/** No system has longer paths, and some of the patterns are slow on them. */
const PATH_MAX_CHARS = 4096;
/** The host's own folders for plain chats and personas. */
const INTERNAL_FOLDER = /^~\/\.[\w-]*norvo[\w.-]*(?:\/[^/]+)?\/(?:chat$|wobba(?:\/|$))/i;

export function foldHomePrefix(written: string, homeDir?: HomeDir): string {
  const path = tidy(written);
  const home =
    ['~', tidy(homeDir ?? '')].find((root) => root && liesIn(path, root)) ?? USUAL_HOME.exec(path)?.[0];
  return home ? `~${path.slice(home.length).replaceAll('\\', '/')}` : path;
}

export function compactDisplayPath(
  path: string,
  maxLength = DISPLAY_PATH_MAX_CHARS,
  homeDir?: HomeDir,
): string {
  return shortenPath(foldHomePrefix(path, homeDir), maxLength);
}

/** A long path keeps its first part and its last two, however long they are. */
export function shortenPath(path: string, maxLength: number): string {
  const separator = path.includes('\\') && !path.includes('/') ? '\\' : '/';
  const parts = path.split(separator).filter((part, index) => part || index === 0);
  if (path.length <= maxLength || parts.length <= 3) return path;
  return [parts[0], '…', ...parts.slice(-2)].join(separator);
}

export function formatThreadLocationLabel(
  place: { machine?: string | null; workdir?: string | null; homeDir?: HomeDir } | null | undefined,
): string | null {
  const machine = place?.machine?.trim();
  const folder = formatProjectWorkdir(place?.workdir, place?.homeDir, THREAD_PATH_MAX_CHARS);
  return [machine && `🖥 ${machine}`, folder].filter(Boolean).join(' · ') || null;
}

/** Whether the persona works in a folder of the user's, and not in one that its machine made for it. */
export function isExternalProjectWobba(
  wobba: Pick<WobbaRecord, 'isDefault' | 'workdir'> | null | undefined,
  homeDir?: HomeDir,
): boolean {
  return !!wobba && !wobba.isDefault && formatProjectWorkdir(wobba.workdir, homeDir) !== null;
}

export function projectWobbaWorkdirLabel(
  wobba: Pick<WobbaRecord, 'isDefault' | 'workdir'> | null | undefined,
  homeDir?: HomeDir,
  maxLength = PERSONA_PATH_MAX_CHARS,
): string | null {
  return wobba && !wobba.isDefault ? formatProjectWorkdir(wobba.workdir, homeDir, maxLength) : null;
}

/** Null for the home directory and the host's own folders, which mean nothing to a person. */
export function formatProjectWorkdir(
  workdir: string | null | undefined,
  homeDir?: HomeDir,
  maxLength = PROJECT_PATH_MAX_CHARS,
): string | null {
  const folder = foldHomePrefix(workdir ?? '', homeDir);
  return !folder || folder === '~' || INTERNAL_FOLDER.test(folder)
    ? null
    : compactDisplayPath(folder, maxLength);
}

function tidy(path: string): string {
  return stripWindowsVerbatimPrefix(path.trim().slice(0, PATH_MAX_CHARS)).replace(/[\\/]+$/, '');
}

function liesIn(path: string, root: string): boolean {
  return path === root || path.startsWith(`${root}/`) || path.startsWith(`${root}\\`);
}
