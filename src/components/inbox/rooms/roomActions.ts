/** The actions for the sources that are mounted in a conversation. */
import { Modal } from '@/modal/modalManager';
import {
  type MountedConversation,
  mountedConversationTitle,
  mountedSourceLabel,
  mountedSourceList,
} from '@/sync/inbox/mountedConversations';
import { askAbout } from '@/sync/machines/machineInWords';
import {
  type InboxSourceSession,
  machineInboxDisconnectSource,
  machineInboxResumeSource,
  machineInboxUnbindSource,
} from '@/sync/ops/inboxSources';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { confirmUnmount } from '../instanceActions';
import type { InboxRoomsState } from './useInboxRooms';

export async function unmountRoom(
  machineId: string,
  { load, changes }: InboxRoomsState,
  { sessionId, sources }: MountedConversation,
  title: string | undefined,
): Promise<void> {
  const [first] = sources;
  const count = sources.length;
  const isSure = await Modal.confirm(
    count === 1
      ? t('inbox.unmountAllConfirmTitle', { source: mountedSourceLabel(first) })
      : t('inbox.unmountManyConfirmTitle', {
          count,
          conversation: mountedConversationTitle(title, sources),
        }),
    askAbout(
      machineId,
      count === 1
        ? t('inbox.unmountAllConfirmBody')
        : `${mountedSourceList(sources)}\n\n${t('inbox.unmountAllConfirmBody')}`,
    ),
    { confirmText: t('inbox.unmountAllAction'), destructive: true },
  );
  if (!isSure) return;

  const unmount = async () => {
    // The list changes before the machine answers. A source that stays mounted comes back with the next load.
    load.update((rooms) => ({
      ...rooms,
      mounts: rooms.mounts.filter((mount) => mount.sessionId !== sessionId),
    }));
    const answers = await Promise.allSettled(
      sources.map(({ source }) => machineInboxUnbindSource(machineId, source)),
    );
    await load.reload({ force: false });
    if (answers.every((answer) => answer.status === 'fulfilled' && answer.value)) return;
    const failedCall = answers.find((answer) => answer.status === 'rejected');
    Modal.alert(t('inbox.unmountAllFailed'), failedCall && failureWords(failedCall.reason));
  };
  await changes.run(unmount, { row: sessionId });
}

/** Offers to pause, resume or unmount a source. If the machine refuses, the reloaded list shows it. */
export function showSourceSheet(
  machineId: string,
  { load, changes }: InboxRoomsState,
  mount: InboxSourceSession,
): void {
  const { source } = mount;
  const name = mountedSourceLabel(mount);
  const change = (operate: (machineId: string, source: string) => Promise<boolean>) =>
    void changes.run(() => operate(machineId, source), {
      row: source,
      onDone: () => load.reload({ force: false }),
    });

  const unmount = async () => {
    if (await confirmUnmount(machineId, name)) change(machineInboxUnbindSource);
  };
  const isPaused = load.data?.states.get(source) === 'paused';
  Modal.alert(name, askAbout(machineId), [
    isPaused
      ? { text: t('inbox.sourceActionResume'), onPress: () => change(machineInboxResumeSource) }
      : { text: t('inbox.disconnect'), onPress: () => change(machineInboxDisconnectSource) },
    { text: t('inbox.sourceUnbind'), style: 'destructive', onPress: () => void unmount() },
    { text: t('common.cancel'), style: 'cancel' },
  ]);
}

/** Moves a source, with its conversation, to a hosted machine. */
export function moveRoom(
  machineId: string,
  { load, moves }: InboxRoomsState,
  mount: InboxSourceSession,
): void {
  const move = async () => {
    // Loaded only now, since most builds can't move anything.
    const { moveRoomToSite } = await import('../migration/moveRoom');
    if (await moveRoomToSite(machineId, mount)) await load.reload({ force: false });
  };
  void moves.run(move, { row: mount.source });
}
