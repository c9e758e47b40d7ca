/** Where a thread works, in few words: its machine, and its folder as seen from the home directory. */
import { stripWindowsVerbatimPrefix } from '@/utils/paths';

type HomeDir = string | null | undefined;

const DISPLAY_PATH_MAX_CHARS = 30;
const THREAD_PATH_MAX_CHARS = 36;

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

/** A long path keeps its first part and its last two, however long they are. */
export function compactDisplayPath(
  path: string,
  maxLength = DISPLAY_PATH_MAX_CHARS,
  homeDir?: HomeDir,
): string {
  const folded = foldHomePrefix(path, homeDir);
  const separator = folded.includes('\\') && !folded.includes('/') ? '\\' : '/';
  const parts = folded.split(separator).filter((part, index) => part || index === 0);
  if (folded.length <= maxLength || parts.length <= 3) return folded;
  return [parts[0], '…', ...parts.slice(-2)].join(separator);
}

export function formatThreadLocationLabel(
  place: { machine?: string | null; workdir?: string | null; homeDir?: HomeDir } | null | undefined,
): string | null {
  const machine = place?.machine?.trim();
  const folder = foldHomePrefix(place?.workdir ?? '', place?.homeDir);
  const isProject = folder !== '' && folder !== '~' && !INTERNAL_FOLDER.test(folder);
  const parts = [machine && `🖥 ${machine}`, isProject && compactDisplayPath(folder, THREAD_PATH_MAX_CHARS)];
  return parts.filter(Boolean).join(' · ') || null;
}

function tidy(path: string): string {
  return stripWindowsVerbatimPrefix(path.trim().slice(0, PATH_MAX_CHARS)).replace(/[\\/]+$/, '');
}

function liesIn(path: string, root: string): boolean {
  return path === root || path.startsWith(`${root}/`) || path.startsWith(`${root}\\`);
}
