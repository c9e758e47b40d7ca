import { router } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { leaveToRootConversation } from '@/components/navigation/useNavigateToSession';
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { isOfAnotherMachine } from '@/sync/engine/daemonPayloads';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { shownWobbaWasDeleted } from '@/sync/personas/deleteWobba';
import { subscribeWobbas } from '@/sync/personas/wobbaPolls';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { asJsonObject } from '@/utils/json';

/**
 * Keeps the list of personas up to date while `active`. If the `shown` persona is deleted elsewhere, the app
 * leaves its page.
 */
export function useFreshWobbas(
  machineId: string,
  active: boolean,
  shown?: { wobbaId: string | null | undefined; isRoot: boolean },
): void {
  const refreshes = active && machineId !== '';
  const leaveIfDeleted = useEffectEvent((detail: unknown) => {
    // Another machine may have a persona of the same id.
    if (isOfAnotherMachine(asJsonObject(detail).machineId, machineId)) return;
    if (!shown?.wobbaId || !shownWobbaWasDeleted(detail, shown.wobbaId, shown.isRoot)) return;
    useWobbaStore.getState().removeWobba(shown.wobbaId);
    leaveToRootConversation(router, isSplitShellNow());
  });
  useEffect(() => {
    if (!refreshes) return;
    const ends = [
      subscribeWobbas(machineId),
      subscribeAppEvent('norvo:wobba-updated', (detail) => leaveIfDeleted(detail)),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, [refreshes, machineId]);
}
