/** The archived conversations of a machine, and what can be done with them. */
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { Modal } from '@/modal';
import { sessionDelete, sessionUnarchive } from '@/sync/ops/sessionLifecycle';
import { machineListArchivedSessionsStrict } from '@/sync/ops/sessionLists';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { t } from '@/text';
import type { ArchivedGroup, ArchivedThread } from './archivedGroups';

/** Everything that runs is marked as busy by the id of its conversation or group. */
export const groupRowId = ({ key }: Pick<ArchivedGroup, 'key'>) => `group:${key}`;

export function useArchivedThreads(machineId: string | undefined) {
  const list = useKeyedLoad(machineId, machineListArchivedSessionsStrict);
  const { run, busy, isBusy } = useAction({ key: machineId });

  const drop = (ids: ReadonlySet<string>) =>
    list.update((threads) => threads.filter(({ id }) => !ids.has(id)));
  const remove = ({ id, metadata }: ArchivedThread) => sessionDelete(id, metadata?.machineId || machineId);

  const unarchive = async ({ id }: ArchivedThread) => {
    if (!machineId) return;
    await run(() => sessionUnarchive(id, machineId), {
      row: id,
      onDone: () => drop(new Set([id])),
      failureTitle: t('settingsArchivedThreads.unarchiveFailedTitle'),
    });
  };

  const deleteThread = async (thread: ArchivedThread) => {
    const message = t('settingsArchivedThreads.deleteMessage', { name: getSessionName(thread) });
    if (busy || !(await confirmDelete(t('settingsArchivedThreads.deleteTitle'), message))) return;
    await run(() => remove(thread), {
      row: thread.id,
      onDone: () => drop(new Set([thread.id])),
      failureTitle: t('settingsArchivedThreads.deleteFailedTitle'),
    });
  };

  /** Deletes the conversations of the group as it is shown, which a search may have shortened. */
  const deleteGroup = async (group: ArchivedGroup) => {
    const { label, threads } = group;
    const message = t('settingsArchivedThreads.deleteGroupMessage', { name: label, count: threads.length });
    if (busy || !(await confirmDelete(t('settingsArchivedThreads.deleteGroupTitle'), message))) return;
    const relist = async () => (machineId ? machineListArchivedSessionsStrict(machineId) : threads);
    await run(() => deleteInTurn(threads, remove, relist), {
      row: groupRowId(group),
      onDone: ({ deleted, failures }) => {
        drop(deleted);
        if (failures === 0) return;
        Modal.alert(
          t('settingsArchivedThreads.deleteFailedTitle'),
          t('settingsArchivedThreads.deleteGroupFailed', { count: failures }),
        );
      },
    });
  };

  return { list, busy, isBusy, unarchive, deleteThread, deleteGroup };
}

/** One after another. What fails but is gone from the archive afterwards counts as deleted. */
export async function deleteInTurn(
  threads: readonly ArchivedThread[],
  remove: (thread: ArchivedThread) => Promise<{ success: boolean }>,
  relist: () => Promise<readonly Pick<ArchivedThread, 'id'>[]>,
): Promise<{ deleted: ReadonlySet<string>; failures: number }> {
  const deleted = new Set<string>();
  for (const thread of threads) {
    const { success } = await remove(thread).catch(() => ({ success: false }));
    if (success) deleted.add(thread.id);
  }
  const failed = threads.filter(({ id }) => !deleted.has(id));
  if (failed.length === 0) return { deleted, failures: 0 };
  // When nobody can tell, all of them may still be there.
  const archived = new Set((await relist().catch(() => failed)).map(({ id }) => id));
  for (const { id } of failed) if (!archived.has(id)) deleted.add(id);
  return { deleted, failures: threads.length - deleted.size };
}

const confirmDelete = (title: string, message: string) =>
  Modal.confirm(title, message, { confirmText: t('common.delete'), destructive: true });
