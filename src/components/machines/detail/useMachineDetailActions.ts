/** The actions on a machine's page: renaming it, starting a conversation on it, and removing it from the account. */

import { useLeavePage } from '@/components/navigation/navActions';
import { notePlace } from '@/components/navigation/notePlace';
import { useNavigateToSession } from '@/components/navigation/useNavigateToSession';
import { useAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { askAbout } from '@/sync/machines/machineInWords';
import { isMachineReachable } from '@/sync/machines/machinePresence';
import { machineDelete } from '@/sync/ops/machineRecord';
import { machineSpawnNewSession } from '@/sync/ops/sessionSpawn';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { resolveAbsolutePath } from '@/utils/paths';
import { refusalError } from '@/utils/rpcError';
import { gateOnCriticalDisk } from '../disk/diskSoftGate';
import { refreshMachines } from '../refreshMachines';
import { askMachineName } from '../renameMachine';

export function useMachineDetailActions(machineId: string, onLeave?: () => void) {
  const { run, isBusy } = useAction({ key: machineId, parallelRows: true });
  const navigateToSession = useNavigateToSession();
  const leavePage = useLeavePage('/');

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
        // The next attempt needs the latest version of the record. The failure itself has already been shown.
        refreshMachines().catch(() => {});
      },
    });
  };

  const remove = async () => {
    const title = t('machine.deleteMachine');
    const isSure = await Modal.confirm(title, askAbout(machineId, t('machine.deleteMachineConfirm')), {
      confirmText: title,
      destructive: true,
    });
    if (!isSure) return;
    await run(() => machineDelete(machineId), {
      row: 'delete',
      onDone: () => {
        storage.getState().deleteMachine(machineId);
        (onLeave ?? leavePage)();
      },
    });
  };

  return {
    rename,
    renaming: isBusy('rename'),
    remove,
    removing: isBusy('delete'),
    startSession: (path: string) => {
      const isHere = notePlace();
      return run(() => startSessionIn(machineId, path), {
        row: 'start',
        // The conversation replaces this page, so that going back skips it.
        onDone: (sessionId) => {
          if (sessionId && isHere()) navigateToSession(sessionId, { machineId });
        },
      });
    },
    starting: isBusy('start'),
  };
}

/** Resolves with the new session's id, or with null if the user has cancelled. */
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
  if (answer.type === 'error') throw refusalError(answer.errorMessage || t('newSession.failedToStart'));
  if (answer.type !== 'requestToApproveDirectoryCreation') return answer.sessionId ?? null;

  const isApproved = await Modal.confirm(
    t('i18nOther.createDirectory'),
    t('i18nOther.directoryConfirm', { directory: answer.directory ?? path }),
    { confirmText: t('common.create') },
  );
  return isApproved ? startSessionIn(machineId, path, true) : null;
}
