/** The desktop host shell: whether the app runs inside it and on which system. Also the app's log, which it shares. */
import { insideDesktopHost, invokeDesktopHost } from '@/platform/desktopHost';
import { log } from './debugLog';

export type LogLevel = 'debug' | 'info' | 'warn' | 'error';

export type DirectoryPickerOptions = { title?: string; defaultPath?: string };

const LOG_COMMAND = 'frontend_log';
const PICK_DIRECTORY_COMMAND = 'pick_directory';

/** An address from its first slash on. The scheme may be missing, as in the titles that browsers give to pages without one. */
const PATH_AND_QUERY = /\/[^\s"'<>]+/g;

export function isTauri(): boolean {
  return insideDesktopHost();
}

export function isMacOS(): boolean {
  // "Darwin" holds the letters "win" and must not count as Windows.
  const hint = platformHint();
  return /mac|darwin/i.test(hint) && !namesWindows(hint);
}

export function isWindowsOS(): boolean {
  return namesWindows(platformHint());
}

export function isLinuxOS(): boolean {
  const hint = platformHint();
  return /linux|x11/i.test(hint) && !/android/i.test(hint);
}

/**
 * One line in the app's log, which the developer's log screen shows, and inside the desktop host also in the host's.
 * Callers log from their failure paths: it never throws.
 */
export function frontendLog(text: string, level: LogLevel = 'info'): void {
  // A query or fragment may hold a token, as in links that sign in or reset a password.
  const message = text.replace(PATH_AND_QUERY, (path) => path.split(/[?#]/, 1)[0] ?? '');
  log.log(message);
  if (!isTauri()) return;
  invokeDesktopHost(LOG_COMMAND, { message, level }).catch(() => {});
}

export async function pickDirectoryNative(options: DirectoryPickerOptions = {}): Promise<string | null> {
  if (!isTauri()) throw new Error('native folder picker unavailable: not running in Tauri');
  return invokeDesktopHost<string | null>(PICK_DIRECTORY_COMMAND, { ...options });
}

function namesWindows(hint: string): boolean {
  return /win/i.test(hint.replace(/darwin/gi, ''));
}

function platformHint(): string {
  if (typeof navigator === 'undefined') return '';
  const { userAgentData, platform, userAgent } = navigator as Navigator & {
    userAgentData?: { platform?: string };
  };
  return [userAgentData?.platform, platform, userAgent].map((text) => text ?? '').join(' ');
}
