/** Copying a text, and the short sign that it worked. */
import { useBriefly } from '@/hooks/useBriefly';
import { Modal } from '@/modal';
import { announce } from '@/platform/announce';
import { writeClipboardText } from '@/platform/writeClipboardText';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';

/** How long a button shows that its action is done. */
export const DONE_FEEDBACK_MS = 1200;

export function useCopyFeedback(text: string, feedbackMs = DONE_FEEDBACK_MS) {
  const [copied, setCopied] = useBriefly<true>(feedbackMs);
  const copyPart = async (part: string) => {
    try {
      if (!(await writeClipboardText(part))) return onCopyFailed();
      setCopied(true);
      announce(t('common.copied'));
    } catch (error) {
      onCopyFailed(error);
    }
  };
  return { copied: copied !== null, copy: () => copyPart(text), copyPart };
}

function onCopyFailed(error?: unknown): void {
  Modal.alert(t('i18nSession.copyFailed'), error === undefined ? undefined : failureText(error));
}
