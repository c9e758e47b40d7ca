import { Modal } from '@/modal';
import { sessionArchive } from '@/sync/ops/sessionLifecycle';
import { t } from '@/text';
import { closeThread, refreshThreads, type ThreadScope } from '../progress/threadActions';

/**
 * Ends and archives the threads that are listed under a project, one after another, once the user agrees. One that can't be
 * archived stays in the list.
 */
export async function archiveProject(
  name: string,
  threadIds: readonly string[],
  scope: ThreadScope,
): Promise<void> {
  const isSure = await Modal.confirm(
    t('thread.archiveProjectConfirmTitle', { name }),
    t('thread.archiveProjectConfirmMessage', { count: threadIds.length }),
    { confirmText: t('thread.archiveProjectAction'), destructive: true },
  );
  if (!isSure) return;
  for (const threadId of threadIds) {
    const { success } = await sessionArchive(threadId);
    if (success) closeThread(threadId);
  }
  await refreshThreads(scope);
}
