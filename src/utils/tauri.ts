/** The desktop host shell: whether the app runs inside it and on which system. Also the app's log, which it shares. */
import { insideDesktopHost, invokeDesktopHost } from '@/platform/desktopHost';
import { log } from './debugLog';

export type LogLevel = 'debug' | 'info' | 'warn' | 'error';

export type DirectoryPickerOptions = { title?: string; defaultPath?: string };

const LOG_COMMAND = 'frontend_log';
const PICK_DIRECTORY_COMMAND = 'pick_directory';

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
export function frontendLog(message: string, level: LogLevel = 'info'): void {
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
