/** The text on the system's clipboard. */
import { getStringAsync } from 'expo-clipboard';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { insideDesktopHost } from './desktopHost';

/** Null when it can't be read, as while a page is not in front. */
export async function readClipboardText(): Promise<string | null> {
  try {
    return await getStringAsync();
  } catch {
    return null;
  }
}

/** Where the clipboard takes no empty text, a space is left. False when the system refuses. */
export async function clearClipboardText(): Promise<boolean> {
  if (!insideDesktopHost()) return (await copyTextToClipboard(' ')) === 'copied';
  try {
    await navigator.clipboard.writeText('');
    return true;
  } catch {
    return false;
  }
}
