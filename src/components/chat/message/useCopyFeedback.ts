/** Copying a message, and the short sign that it worked. */
import { useEffect, useState } from 'react';
import { Modal } from '@/modal';
import { t } from '@/text';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { failureText } from '@/utils/errorText';

/** How long a button shows that its action is done. */
export const DONE_FEEDBACK_MS = 1200;

export function useCopyFeedback(text: string) {
  // A count, so that another copy starts the time anew.
  const [copies, setCopies] = useState(0);
  useEffect(() => {
    if (copies === 0) return;
    const timer = setTimeout(() => setCopies(0), DONE_FEEDBACK_MS);
    return () => clearTimeout(timer);
  }, [copies]);

  const onCopied = () => setCopies((count) => count + 1);
  const copy = async () => {
    if ((await copyTextToClipboard(text)) === 'copied') onCopied();
    else onCopyFailed();
  };
  return { copied: copies > 0, copy, onCopied, onCopyFailed };
}

function onCopyFailed(error?: unknown): void {
  Modal.alert(t('i18nSession.copyFailed'), error === undefined ? undefined : failureText(error));
}
