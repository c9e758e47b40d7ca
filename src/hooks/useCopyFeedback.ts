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
  const onCopied = () => {
    setCopied(true);
    announce(t('common.copied'));
  };
  const copy = async () => {
    try {
      if (await writeClipboardText(text)) onCopied();
      else onCopyFailed();
    } catch (error) {
      onCopyFailed(error);
    }
  };
  return { copied: copied !== null, copy, onCopied, onCopyFailed };
}

function onCopyFailed(error?: unknown): void {
  Modal.alert(t('i18nSession.copyFailed'), error === undefined ? undefined : failureText(error));
}
