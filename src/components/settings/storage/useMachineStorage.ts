/** Determines what can be cleaned up on a machine's disk, and does so. */
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal';
import { hasLocalDaemon } from '@/platform/localDaemon';
import type { RpcTarget } from '@/rpc/client';
import { resolveMachineRpcRoute, routeToRpcTarget } from '@/rpc/machineRoute';
import { askAbout } from '@/sync/machines/machineInWords';
import {
  type CleanupPreview,
  type LegacyPreview,
  previewCleanup,
  previewLegacyData,
  reclaimLegacyData,
  runCleanup,
} from '@/sync/ops/machineStorage';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { formatBinarySize } from './storageTexts';

/** Returns null if no computer is available. */
export function useStorageTarget(machineId: string | undefined): RpcTarget | null {
  const localMachineId = useLocalMachineId();
  const route = resolveMachineRpcRoute({
    hasLocalDaemon: hasLocalDaemon(),
    sessionMachineId: machineId,
    localMachineId,
  });
  return route.kind === 'unreachable' ? null : routeToRpcTarget(route);
}

export function useMachineStorage(target: RpcTarget | null) {
  const localMachineId = useLocalMachineId();
  const ask = (question: string) =>
    askAbout(target && target !== 'local' ? target.machineId : localMachineId, question);
  // The plans belong to the target, and another machine would refuse them.
  const key = target && (target === 'local' ? target : target.machineId);
  const cleanup = useKeyedLoad(key, (of) => previewCleanup(targetOf(of)));
  const hasAnswered = cleanup.loadedOnce || cleanup.error !== null;
  // This reads the machine's complete history, which may take long, so it starts only after the page has
  // loaded.
  const legacy = useKeyedLoad(hasAnswered ? key : null, (of) => previewLegacyData(targetOf(of)), {
    deadlineMs: null,
  });
  const { run, busy } = useAction({ key });

  const reload = async () => {
    void legacy.reload();
    await cleanup.reload();
  };

  const clean = async (preview: CleanupPreview) => {
    if (!target) return;
    const prompt = t('storage.cleanupPrompt', { size: formatBinarySize(preview.cleanableBytes) });
    const options = { confirmText: t('storage.cleanupAction') };
    if (!(await Modal.confirm(t('storage.cleanupTitle'), ask(prompt), options))) return;
    const isDone = await run(() => runCleanup(target, preview), {
      onDone: (result) => {
        cleanup.update(() => result);
        const message = t('storage.cleanupResult', {
          deleted: formatBinarySize(result.deletedLogicalBytes),
          observed: formatBinarySize(result.observedFreeSpaceIncreaseBytes),
          failures: result.failures.length,
          free: formatBinarySize(result.freeBytes),
        });
        Modal.alert(t('storage.cleanupComplete'), message);
      },
      failureTitle: t('storage.cleanupError'),
    });
    // The plan may have been outdated.
    if (!isDone) await reload();
  };

  const reclaim = async (preview: LegacyPreview) => {
    if (!target) return;
    const prompt = t('storage.legacyConfirmPrompt', { size: formatBinarySize(preview.reclaimableBytes) });
    const options = { confirmText: t('storage.legacyAction'), destructive: true };
    if (!(await Modal.confirm(t('storage.legacyConfirmTitle'), ask(prompt), options))) return;
    await run(() => reclaimLegacyData(target, preview), {
      onDone: (result) => {
        const message = t('storage.legacyResult', {
          deleted: formatBinarySize(result.deletedLogicalBytes),
          observed: formatBinarySize(result.observedFreeSpaceIncreaseBytes),
          failures: result.failures.length,
        });
        Modal.alert(t('storage.legacyComplete'), message);
      },
      failureTitle: t('storage.legacyError'),
    });
    await reload();
  };

  return { cleanup, legacy, busy: busy || cleanup.loading, reload, clean, reclaim };
}

const targetOf = (key: string): RpcTarget => (key === 'local' ? key : { machineId: key });
