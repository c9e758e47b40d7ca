/** Copies a secret, and takes it off the clipboard again unless the user has copied something else since. */
import { z } from 'zod';
import { bytesToHex } from '@/encryption/hex';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { sha256Hex } from '@/encryption/sha256';
import { watchWindowFocus } from '@/platform/appState';
import { clearClipboardText, readLocalClipboard } from '@/platform/clipboardText';
import { openKeyValueStore } from '@/platform/keyValueStore';
import { type Clock, systemClock } from '@/utils/clock';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { parseJson } from '@/utils/json';

export type SecretClipboard = {
  /** False when the system refuses. */
  write(text: string): Promise<boolean>;
  clear(): Promise<boolean>;
  /** Null when it can't be read. It may read as empty while the app isn't in front. */
  read(): Promise<string | null>;
  /** Calls once the user is back in this window. */
  onceBack(run: () => void): void;
};

export const CLIPBOARD_CLEAR_MS = 60_000;

/** Outlives a sign-out, which reloads the app as well. */
const store = openKeyValueStore('copied-secret');
const MARK_KEY = 'mark';

/** Lets the next start recognise the value, should this one end before the clipboard is cleared. */
const MarkSchema = z.object({ clearAt: z.number(), salt: z.string(), digest: z.string() });

const SALT_BYTES = 16;
/** Enough to distinguish the value from other texts, and too little to find it out by trying many. */
const DIGEST_DIGITS = 4;

export const secretClipboard: SecretClipboard = {
  write: async (text) => text !== '' && (await copyTextToClipboard(text)) === 'copied',
  clear: clearClipboardText,
  read: readLocalClipboard,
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
  const salt = bytesToHex(secureRandomBytes(SALT_BYTES));
  const mark = JSON.stringify({ clearAt: Date.now() + delayMs, salt, digest: digestOf(salt, text) });
  try {
    store.set(MARK_KEY, mark);
  } catch {
    // The store may be full. The timer works without the mark.
  }
  clearLater({ mark, isSecret: (copied) => copied === text, delayMs }, clipboard, clock);
  return true;
}

/** For a value that was copied before the app was loaded anew. */
export function clearCopiedSecret(
  clipboard: SecretClipboard = secretClipboard,
  clock: Pick<Clock, 'after'> = systemClock,
): void {
  const mark = store.getString(MARK_KEY) ?? '';
  const read = MarkSchema.safeParse(parseJson(mark)).data;
  if (!read) return;
  const { clearAt, salt, digest } = read;
  const delayMs = Math.min(CLIPBOARD_CLEAR_MS, clearAt - Date.now());
  clearLater({ mark, isSecret: (copied) => digestOf(salt, copied) === digest, delayMs }, clipboard, clock);
}

type CopiedSecret = { mark: string; isSecret: (copied: string) => boolean; delayMs: number };

function clearLater(
  { mark, isSecret, delayMs }: CopiedSecret,
  clipboard: SecretClipboard,
  clock: Pick<Clock, 'after'>,
): void {
  const isOverdue = delayMs < 0;
  const clear = async (isBack: boolean) => {
    const current = await clipboard.read();
    if (current === '' && !isBack) return false;
    // After the minute, the user has most likely copied something else.
    if (current === null && isOverdue) return false;
    const isGone = (current !== null && !isSecret(current)) || (await clipboard.clear());
    if (isGone && store.getString(MARK_KEY) === mark) store.delete(MARK_KEY);
    return isGone;
  };
  clock.after(Math.max(0, delayMs), async () => {
    // A page that isn't in front may not touch the clipboard, and the user is likely to be where the value went.
    if (!(await clear(false))) clipboard.onceBack(() => void clear(true));
  });
}

function digestOf(salt: string, text: string): string {
  return sha256Hex(new TextEncoder().encode(salt + text)).slice(0, DIGEST_DIGITS);
}
