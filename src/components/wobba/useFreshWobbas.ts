import { router } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { subscribeAppEvent } from '@/sync/engine/appEvents';
import { onMachineReturn } from '@/sync/machines/machineReturns';
import { shownWobbaWasDeleted } from '@/sync/personas/deleteWobba';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { leaveToRootConversation } from './useNavigateToSession';

const LIST_REFRESH_MS = 300_000;

/** Keeps the list of personas fresh while `active`. The persona that is `shown` is left when it is deleted elsewhere. */
export function useFreshWobbas(
  machineId: string,
  active: boolean,
  shown?: { wobbaId: string | null | undefined; isRoot: boolean },
): void {
  const refreshes = active && machineId !== '';
  const leaveIfDeleted = useEffectEvent((detail: unknown): boolean => {
    if (!shown?.wobbaId || !shownWobbaWasDeleted(detail, shown.wobbaId, shown.isRoot)) return false;
    useWobbaStore.getState().removeWobba(shown.wobbaId);
    leaveToRootConversation(router, isSplitShellNow());
    return true;
  });
  useEffect(() => {
    if (!refreshes) return;
    // The list that is there stays good until the next time.
    const refresh = (fresh: boolean) => void refreshWobbas(machineId, { fresh }).catch(() => {});
    refresh(true);
    const timer = setInterval(() => refresh(true), LIST_REFRESH_MS);
    const stop = subscribeAppEvent('norvo:wobba-updated', (detail) => {
      if (!leaveIfDeleted(detail)) refresh(false);
    });
    const stopReturns = onMachineReturn([machineId], () => refresh(false));
    return () => {
      clearInterval(timer);
      stopReturns();
      stop();
    };
  }, [refreshes, machineId]);
}
