import { router, useNavigationContainerRef } from 'expo-router';
import { leaveToRootConversation } from '@/components/navigation/useNavigateToSession';
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { Modal } from '@/modal';
import { machineWobbaDelete } from '@/sync/ops/wobbas';
import {
  canDeleteWobba,
  confirmAndDeleteWobba,
  routeAfterWobbaDelete,
  WOBBA_DELETE_CAPABILITY,
  type WobbaDeleteOutcome,
  type WobbaDeleteTarget,
  wobbaDeleteCopy,
} from '@/sync/personas/deleteWobba';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { UNNAMED_WOBBA } from '@/sync/personas/wobbaRecords';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { sessionHref } from '@/sync/personas/wobbaRoutes';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useDaemonCapabilityStatus } from '@/sync/store/machineHooks';
import { currentRoute } from '@/utils/currentRoute';
import { asJsonObject } from '@/utils/json';

/** Deletes a persona after a confirmation, and leaves its page if that is on screen. */
export function useDeleteWobba(
  target: WobbaDeleteTarget | null | undefined,
  { machineId: givenMachineId, onDeleted }: { machineId?: string; onDeleted?: () => void } = {},
): { canDelete: boolean; deleteWobba: () => Promise<WobbaDeleteOutcome> } {
  const shownMachineId = useWobbaMachineId();
  const machineId = givenMachineId || shownMachineId;
  const capability = useDaemonCapabilityStatus(machineId, WOBBA_DELETE_CAPABILITY);
  const navigation = useNavigationContainerRef();

  /**
   * Call this only after the machine has answered, since the user may have navigated meanwhile. A phone's
   * home names its conversation in a parameter.
   */
  const shownPath = () => {
    const path = currentRoute() || '/';
    const { session } = asJsonObject(asJsonObject(navigation.getCurrentRoute()).params);
    return path === '/' && typeof session === 'string' && session ? sessionHref(session) : path;
  };

  const deleteWobba = async (): Promise<WobbaDeleteOutcome> => {
    if (!target || !machineId) return 'cancelled';
    // The updated list often arrives before the answer, and no longer shows which page belonged to the
    // persona.
    const { wobbas, threadsByWobba } = useWobbaStore.getState();
    return confirmAndDeleteWobba(target, wobbaDeleteCopy(target.name || UNNAMED_WOBBA, target.workdir), {
      confirm: (title, body, options) => Modal.confirm(title, body, options),
      alert: (title, message) => Modal.alert(title, message),
      remove: (id) => machineWobbaDelete(machineId, id),
      fallbackRoute: (deletedId) => {
        const { currentWobbaId } = useWobbaStore.getState();
        return routeAfterWobbaDelete({
          deletedId,
          pathname: shownPath(),
          wobbas,
          threadsByWobba,
          currentWobbaId,
        });
      },
      afterDelete: async (id) => {
        useWobbaStore.getState().removeWobba(id);
        onDeleted?.();
        // The persona has already been removed from the list.
        await refreshWobbas(machineId).catch(() => {});
      },
      navigate: () => leaveToRootConversation(router, isSplitShellNow()),
    });
  };
  return { canDelete: canDeleteWobba(target, capability), deleteWobba };
}
