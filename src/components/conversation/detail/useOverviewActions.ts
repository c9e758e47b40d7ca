/** The actions in the overview of a conversation: copying its properties, archiving it, deleting it. */
import { closeThread } from '@/components/wobba/threads/threadActions';
import { useAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { sessionDelete, sessionKill } from '@/sync/ops/sessionLifecycle';
import { t } from '@/text';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';

/**
 * Any outcome other than 'copied' is reported as a failure, so the user gets a notice either way.
 */
export async function copyWithNotice(text: string, copied: string, failed: string): Promise<void> {
  const outcome = await copyTextToClipboard(text);
  if (outcome === 'copied') Modal.alert(t('common.success'), copied);
  else Modal.alert(t('common.error'), failed);
}

/**
 * Both actions ask for confirmation first and then go through the same `run`, under row names of
 * their own. A cancelled dialog returns before anything is sent.
 */
export function useOverviewActions(sessionId: string, onLeave: () => void) {
  const { run } = useAction({ key: sessionId, parallelRows: true });

  const archive = async () => {
    const title = t('sessionInfo.archiveSession');
    const isSure = await Modal.confirm(title, t('sessionInfo.archiveSessionConfirm'), {
      confirmText: title,
      destructive: true,
    });
    if (!isSure) return;
    // withReason wraps the request itself, so `run` already receives a refusal together with a
    // message.
    await run(() => withReason(sessionKill(sessionId), t('sessionInfo.failedToArchiveSession')), {
      row: 'archive',
      // Passed as a callback instead of following the `await`, so `run` decides when the archiving
      // counts as done. The caller leaves first, and the thread is closed after that.
      onDone: () => {
        onLeave();
        closeThread(sessionId);
      },
    });
  };

  const remove = async () => {
    const title = t('sessionInfo.deleteSession');
    const isSure = await Modal.confirm(title, t('sessionInfo.deleteSessionWarning'), {
      confirmText: title,
      destructive: true,
    });
    if (!isSure) return;
    // The session is removed from the store, which closes the screens that show it.
    await run(() => withReason(sessionDelete(sessionId), t('sessionInfo.failedToDeleteSession')), {
      row: 'delete',
    });
  };

  return { archive, remove };
}

/** Adds a reason to a refusal that has none. */
async function withReason<Answer extends { success?: boolean; message?: string }>(
  answer: Promise<Answer>,
  reason: string,
): Promise<Answer> {
  // Only an explicit `success: false` counts as a refusal; an answer without the flag passes
  // unchanged, and so does a refusal that has a message. An empty message is replaced like a
  // missing one. A rejected promise isn't caught here and reaches the caller.
  const given = await answer;
  return given.success === false && !given.message ? { ...given, message: reason } : given;
}
