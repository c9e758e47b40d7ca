/** The archived conversations of a machine, and the actions on them. */
import { useEffect } from 'react';
import { useAction } from '@/hooks/useAction';
import { useReturn } from '@/hooks/useReturn';
import { type KeyedLoad, useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { askAbout } from '@/sync/machines/machineInWords';
import { type Outcome, sessionDelete, sessionUnarchive } from '@/sync/ops/sessionLifecycle';
import { machineListArchivedSessionsStrict } from '@/sync/ops/sessionLists';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { getThreadVisibility } from '@/sync/session/threadSurface';
import { storage } from '@/sync/store/storage';
import type { IncomingSession, Session } from '@/sync/store/types';
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';
import type { ArchivedGroup, ArchivedThread } from './archivedGroups';
import { deleteArchived, type Removal } from './deleteArchived';

/** A running action marks its row as busy, by the id of its conversation or group. */
export const groupRowId = ({ key }: Pick<ArchivedGroup, 'key'>) => `group:${key}`;

export function useArchivedThreads(machineId: string) {
  const list = useKeyedLoad(machineId, machineListArchivedSessionsStrict);
  const { run, busy, isBusy } = useAction({ key: machineId });
  useArchiveNews(list);

  const drop = (id: string) => list.update((threads) => threads.filter((thread) => thread.id !== id));
  const removal: Removal = {
    readArchive: () => machineListArchivedSessionsStrict(machineId),
    remove: ({ id, metadata }) => sessionDelete(id, metadata?.machineId || machineId),
    onGone: drop,
  };

  const unarchive = async ({ id }: ArchivedThread) => {
    const isDone = await run(() => sessionUnarchive(id, machineId), {
      row: id,
      onDone: () => drop(id),
      failureTitle: t('settingsArchivedThreads.unarchiveFailedTitle'),
    });
    // Another device may have deleted it.
    if (!isDone) void list.reload();
  };

  const deleteThread = async (thread: ArchivedThread) => {
    const message = t('settingsArchivedThreads.deleteMessage', { name: getSessionName(thread) });
    if (busy || !(await confirmDelete(machineId, t('settingsArchivedThreads.deleteTitle'), message))) return;
    const remove = async (): Promise<Outcome> => {
      const [failure] = await deleteArchived([thread], removal);
      return failure ?? { success: true };
    };
    await run(remove, { row: thread.id, failureTitle: t('settingsArchivedThreads.deleteFailedTitle') });
  };

  /** Deletes the conversations of the group as it is displayed, which may be filtered by a search. */
  const deleteGroup = async (group: ArchivedGroup) => {
    const { label, threads } = group;
    const message = t('settingsArchivedThreads.deleteGroupMessage', { name: label, count: threads.length });
    if (busy || !(await confirmDelete(machineId, t('settingsArchivedThreads.deleteGroupTitle'), message)))
      return;
    await run(() => deleteArchived(threads, removal), {
      row: groupRowId(group),
      failureTitle: t('settingsArchivedThreads.deleteFailedTitle'),
      onDone: ({ length: count }) => {
        if (count === 0) return;
        Modal.alert(
          t('settingsArchivedThreads.deleteFailedTitle'),
          t('settingsArchivedThreads.deleteGroupFailed', { count }),
        );
      },
    });
  };

  return { list, busy, isBusy, unarchive, deleteThread, deleteGroup };
}

/** Updates the list when conversations are restored or deleted elsewhere. */
function useArchiveNews({ data, reload, update }: KeyedLoad<IncomingSession[]>): void {
  useReturn(() => void reload());
  useEffect(
    () =>
      subscribeAppEvent('norvo:session-deleted', (detail) => {
        const { sessionId } = asJsonObject(detail);
        update((threads) => threads.filter(({ id }) => id !== sessionId));
      }),
    [update],
  );
  useEffect(
    () =>
      storage.subscribe(({ sessions }, { sessions: before }) => {
        const isRestored = ({ id }: ArchivedThread) => isInUse(sessions.get(id)) && !isInUse(before.get(id));
        if (sessions !== before && data?.some(isRestored)) void reload();
      }),
    [data, reload],
  );
}

function isInUse(session: Session | undefined): boolean {
  return session !== undefined && !getThreadVisibility(session).archived;
}

const confirmDelete = (machineId: string, title: string, message: string) =>
  Modal.confirm(title, askAbout(machineId, message), { confirmText: t('common.delete'), destructive: true });
