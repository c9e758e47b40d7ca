import { setStringAsync } from 'expo-clipboard';

/** Never fails: what can't be copied gives 'failed'. */
export async function copyTextToClipboard(text: string): Promise<'copied' | 'failed'> {
  try {
    return (await setStringAsync(text)) ? 'copied' : 'failed';
  } catch {
    return 'failed';
  }
}
