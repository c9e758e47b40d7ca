/** What git says of a file of a conversation. */
import { platformName } from '@/platform/runningApp';
import { sessionBash } from '@/sync/ops/sessionFiles';
import { storage } from '@/sync/store/storage';
import type { SessionFileRequest } from './loadSessionFile';

const DIFF_TIMEOUT_MS = 5_000;
/** The shell of Windows knows no single quotes: with these, a file's name could run a command. */
const WINDOWS_SHELL_CHARACTERS = /[&|<>^%!"\r\n]/;

/**
 * What has changed in a file since it was last staged, or else what is staged; for one of the staged files the other way
 * round. Null for nothing. Not for files that a phone streams: they have a view of their own.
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
    if (stdout.trim()) return tellsChanges(stdout) ? stdout : null;
  }
  return null;
}

/** Of a picture, git only says that it has changed. */
function tellsChanges(diff: string): boolean {
  return !/^Binary files /m.test(diff) || /^deleted file mode /m.test(diff);
}

/** One word for a POSIX shell, whatever the file is called. */
function shellQuoted(text: string): string {
  return `'${text.replaceAll("'", `'\\''`)}'`;
}
