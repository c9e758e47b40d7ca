/** The context menu of a folder in a list of threads. */
import type { ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { runAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { sessionArchive } from '@/sync/ops/sessionLifecycle';
import type { WorkspaceGroup } from '@/sync/personas/workspaces/workspaceTree';
import { t } from '@/text';
import { buildRepoHeaderContextMenu } from '../contextMenus';
import type { ThreadOwner } from './ThreadMenuRow';
import { closeThread, refreshThreads, type ThreadScope } from './threadActions';

/**
 * Builds the entries for a folder's header. Archiving is offered only if the folder lists at least
 * one thread.
 */
export function projectMenu(
  repo: Pick<WorkspaceGroup, 'repoLabel' | 'repoOpenPath' | 'repoExists'>,
  threads: readonly { threadId: string }[],
  owner: ThreadOwner,
): ContextMenuEntry[] {
  // The ids a, b, a become a, b. Otherwise the confirmation would say 3, and a would be archived
  // twice.
  const threadIds = [...new Set(threads.map(({ threadId }) => threadId))];
  return buildRepoHeaderContextMenu({
    ...owner,
    ...repo,
    onArchiveProject:
      threadIds.length > 0 ? () => archiveProject(repo.repoLabel, threadIds, owner) : undefined,
  });
}

/**
 * After a confirmation, ends and archives the threads of a project, one after another. Threads that can't be
 * archived stay in the list.
 */
async function archiveProject(name: string, threadIds: readonly string[], scope: ThreadScope): Promise<void> {
  const isSure = await Modal.confirm(
    t('thread.archiveProjectConfirmTitle', { name }),
    t('thread.archiveProjectConfirmMessage', { count: threadIds.length }),
    { confirmText: t('thread.archiveProjectAction'), destructive: true },
  );
  if (!isSure) return;
  // A failure doesn't stop the loop. If the second of three threads fails, the first and third are
  // still closed, the list is refreshed once at the end, and the second's outcome is returned.
  // With several failures only the first is returned, and with none the result is undefined.
  const archive = async () => {
    const outcomes = [];
    for (const threadId of threadIds) {
      const outcome = await sessionArchive(threadId);
      outcomes.push(outcome);
      if (outcome.success) closeThread(threadId);
    }
    await refreshThreads(scope);
    return outcomes.find(({ success }) => !success);
  };
  await runAction(archive, { failureTitle: t('sessionInfo.failedToArchiveSession') });
}
