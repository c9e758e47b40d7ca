/** What can be done to a machine on its page: rename it, start a conversation on it, take it out of the account. */
import { router } from 'expo-router';
import { useEffect, useRef } from 'react';
import { gateOnCriticalDisk } from '@/components/conversation/start/diskSoftGate';
import { useNavigateToSession } from '@/components/wobba/useNavigateToSession';
import { useAction } from '@/hooks/useAction';
import { useScreenInFront } from '@/hooks/useScreenActive';
import { Modal } from '@/modal';
import { isMachineReachable } from '@/sync/machines/machinePresence';
import { machineDelete } from '@/sync/ops/machineRecord';
import { machineSpawnNewSession } from '@/sync/ops/sessionSpawn';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { resolveAbsolutePath } from '@/utils/paths';
import { refreshMachines } from '../refreshMachines';
import { askMachineName } from '../renameMachine';

export function useMachineDetailActions(machineId: string, onLeave?: () => void) {
  const { run, isBusy } = useAction({ key: machineId, parallelRows: true });
  const navigateToSession = useNavigateToSession();
  // A late answer must not take the user away from where they have gone meanwhile.
  const isInFront = useScreenInFront();
  const isHere = useRef(isInFront);
  useEffect(() => {
    isHere.current = isInFront;
    return () => {
      isHere.current = false;
    };
  }, [isInFront]);

  const rename = async () => {
    const save = await askMachineName(machineId, {
      title: t('i18nOther.renameMachine'),
      hint: t('i18nOther.renameMachineHint'),
      placeholder: t('i18nOther.machineNamePlaceholder'),
    });
    if (!save) return;
    await run(save, {
      row: 'rename',
      onDone: () => Modal.alert(t('common.success'), t('i18nOther.machineRenamed')),
      onFailure: (error) => {
        Modal.alert(t('common.error'), failureText(error, t('i18nOther.renameMachineFailed')));
        // The next attempt needs the record's present version. The failure itself has been told.
        refreshMachines().catch(() => {});
      },
    });
  };

  const remove = async () => {
    const title = t('machine.deleteMachine');
    const isSure = await Modal.confirm(title, t('machine.deleteMachineConfirm'), {
      confirmText: title,
      destructive: true,
    });
    if (!isSure) return;
    await run(() => machineDelete(machineId), {
      row: 'delete',
      onDone: () => {
        // Without its machine the page is gone at once.
        const leave = onLeave ?? (isHere.current ? leavePage : undefined);
        storage.getState().deleteMachine(machineId);
        leave?.();
      },
    });
  };

  return {
    rename,
    renaming: isBusy('rename'),
    remove,
    removing: isBusy('delete'),
    startSession: (path: string) =>
      run(() => startSessionIn(machineId, path), {
        row: 'start',
        // It takes this page's place, so that going back doesn't lead through it.
        onDone: (sessionId) => sessionId && isHere.current && navigateToSession(sessionId),
      }),
    starting: isBusy('start'),
  };
}

/** Gives the new session's id, or null when the user has decided against it. */
export async function startSessionIn(
  machineId: string,
  path: string,
  mayCreateFolder = false,
): Promise<string | null> {
  const machine = storage.getState().machines.get(machineId);
  if (!machine || !isMachineReachable(machine, storage.getState().localMachineId)) return null;
  if (!(await gateOnCriticalDisk(machineId))) return null;

  const answer = await machineSpawnNewSession({
    machineId,
    directory: resolveAbsolutePath(path.trim(), machine.metadata?.homeDir),
    approvedNewDirectoryCreation: mayCreateFolder,
  });
  if (answer.type === 'error') throw new Error(answer.errorMessage || t('newSession.failedToStart'));
  if (answer.type !== 'requestToApproveDirectoryCreation') return answer.sessionId ?? null;

  const isApproved = await Modal.confirm(
    t('i18nOther.createDirectory'),
    t('i18nOther.directoryConfirm', { directory: answer.directory ?? path }),
    { confirmText: t('common.create') },
  );
  return isApproved ? startSessionIn(machineId, path, true) : null;
}

function leavePage(): void {
  if (router.canGoBack()) router.back();
  else router.replace('/');
}
