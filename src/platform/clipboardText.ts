/** The text on the system's clipboard. */
import { getStringAsync } from 'expo-clipboard';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { insideDesktopHost } from './desktopHost';

/** Null when it can't be read, as while a page is not in front. */
export async function readLocalClipboard(): Promise<string | null> {
  try {
    return await getStringAsync();
  } catch {
    return null;
  }
}

/** Leaves a space where the clipboard takes no empty text. Resolves to false when the system refuses. */
export async function clearClipboardText(): Promise<boolean> {
  if (!insideDesktopHost()) return (await copyTextToClipboard(' ')) === 'copied';
  try {
    await navigator.clipboard.writeText('');
    return true;
  } catch {
    return false;
  }
}
