/** Reads the changes of a conversation's file from git. */
import { platformName } from '@/platform/runningApp';
import { sessionBash } from '@/sync/ops/sessionFiles';
import { storage } from '@/sync/store/storage';
import type { SessionFileRequest } from './loadSessionFile';

const DIFF_TIMEOUT_MS = 5_000;
/** The shell of Windows doesn't know single quotes: with one of these characters, a file's name could run a command. */
const WINDOWS_SHELL_CHARACTERS = /[&|<>^%!"\r\n]/;

/**
 * Returns the unstaged changes of a file, or else the staged ones; with `isStaged` the other way round. Null if there
 * are none, and for files that a phone streams, whose view shows no changes.
 */
export async function loadFileDiff({
  sessionId,
  path,
  localPath,
  isStaged = false,
}: SessionFileRequest & { isStaged?: boolean }): Promise<string | null> {
  const { path: cwd, os } = storage.getState().sessions.get(sessionId)?.metadata ?? {};
  const isStreamed = localPath === null && platformName() !== 'web';
  if (!cwd || !path || isStreamed) return null;
  if (os === 'win32' && WINDOWS_SHELL_CHARACTERS.test(path)) return null;
  for (const isOfIndex of [isStaged, !isStaged]) {
    const command = `git diff ${isOfIndex ? '--cached ' : ''}--no-ext-diff -- ${shellQuoted(path)}`;
    const { success, stdout } = await sessionBash(sessionId, { command, cwd, timeout: DIFF_TIMEOUT_MS });
    if (!success) return null;
    if (stdout.trim()) return hasReadableChanges(stdout) ? stdout : null;
  }
  return null;
}

/** For an image, git only reports that it has changed. */
function hasReadableChanges(diff: string): boolean {
  return !/^Binary files /m.test(diff) || /^deleted file mode /m.test(diff);
}

/** Quotes a text as one word for a POSIX shell, whatever it contains. */
function shellQuoted(text: string): string {
  return `'${text.replaceAll("'", `'\\''`)}'`;
}
