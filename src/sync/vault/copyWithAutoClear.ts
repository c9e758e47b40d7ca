/** Copies a secret, and takes it off the clipboard again unless the user has copied something else since. */
import { watchWindowFocus } from '@/platform/appState';
import { clearClipboardText, readClipboardText } from '@/platform/clipboardText';
import { type Clock, systemClock } from '@/utils/clock';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';

export type SecretClipboard = {
  /** False when the system refuses. */
  write(text: string): Promise<boolean>;
  clear(): Promise<boolean>;
  /** Null when it can't be read. */
  read(): Promise<string | null>;
  /** Calls once the user is back in this window. */
  onceBack(run: () => void): void;
};

export const CLIPBOARD_CLEAR_MS = 60_000;

export const secretClipboard: SecretClipboard = {
  write: async (text) => text !== '' && (await copyTextToClipboard(text)) === 'copied',
  clear: clearClipboardText,
  read: readClipboardText,
  onceBack: (run) => {
    const stop = watchWindowFocus(() => {
      stop();
      run();
    });
  },
};

/** False when nothing was copied. The clipboard is cleared even when the screen has closed by then. */
export async function copyWithAutoClear(
  text: string,
  clipboard: SecretClipboard = secretClipboard,
  clock: Pick<Clock, 'after'> = systemClock,
  delayMs = CLIPBOARD_CLEAR_MS,
): Promise<boolean> {
  if (!(await clipboard.write(text))) return false;
  const clear = async () => {
    const held = await clipboard.read();
    return (held !== null && held !== text) || clipboard.clear();
  };
  clock.after(delayMs, async () => {
    // A page that isn't in front may not touch the clipboard, and the user is likely to be where the value went.
    if (!(await clear())) clipboard.onceBack(() => void clear());
  });
  return true;
}
