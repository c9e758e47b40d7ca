/** Says that threads were archived from a menu, and lets the user take it back. */
import { showActionToast } from '@/components/ui/toast/toast';
import { runAction } from '@/hooks/useAction';
import { machineIdForSession } from '@/sync/ops/envelope';
import { type Outcome, sessionUnarchive } from '@/sync/ops/sessionLifecycle';
import { t } from '@/text';

/**
 * Returns the function that shows the notice. Call this one before the threads are archived: afterwards, the store no
 * longer knows on which machines they are.
 * @param machineId for threads whose own machine is not known
 */
export function prepareArchivedNotice(
  threadIds: readonly string[],
  machineId: string,
  onRestored?: () => unknown,
): () => void {
  const threads = threadIds.map((id) => ({ id, home: machineIdForSession(id) ?? machineId }));
  const restore = async (): Promise<Outcome | undefined> => {
    const outcomes: Outcome[] = [];
    for (const { id, home } of threads) outcomes.push(await sessionUnarchive(id, home));
    return outcomes.find(({ success }) => !success);
  };
  return () => {
    showActionToast({
      icon: 'archive-outline',
      title: t('thread.archived'),
      actionLabel: t('thread.undoArchive'),
      onAction: () =>
        void runAction(restore, {
          failureTitle: t('settingsArchivedThreads.unarchiveFailedTitle'),
          onDone: () => onRestored?.(),
        }),
      testID: 'archived',
    });
  };
}
