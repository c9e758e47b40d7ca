import { writeClipboardText } from '@/platform/writeClipboardText';

/** Never rejects: a text that can't be copied gives 'failed'. */
export async function copyTextToClipboard(text: string): Promise<'copied' | 'failed'> {
  try {
    return (await writeClipboardText(text)) ? 'copied' : 'failed';
  } catch {
    return 'failed';
  }
}
