/*
 * Shows the dialog that creates a persona and handles its result: the new record goes into the
 * store, the list is read again, and the persona is opened if the user still waits for it.
 */
import { notePlace } from '@/components/navigation/notePlace';
import { onDemand } from '@/components/ui/onDemand';
import { Modal } from '@/modal';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { ownsProjection, useWobbaStore } from '@/sync/personas/wobbaStore';

const NewWobbaModal = onDemand(async () => (await import('./NewWobbaModal')).NewWobbaModal);

/** Lets the user create a persona, and opens it. */
export function showNewWobbaDialog(machineId: string, open: (wobbaId: string) => void): void {
  Modal.show({
    component: NewWobbaModal,
    props: {
      machineId,
      existingNames: useWobbaStore.getState().wobbas.map(({ name }) => name),
      onCreated: async (wobba, isWaiting) => {
        // Taken before the await, since the user may go to another page meanwhile; then open is
        // skipped.
        const isHere = notePlace();
        if (ownsProjection(machineId)) useWobbaStore.getState().upsertWobba(wobba);
        // A failed refresh is swallowed, so awaiting it can't throw and the persona still opens.
        const refreshed = refreshWobbas(machineId).catch(() => {});
        if (!isWaiting) return;
        // Some machines create the main conversation only after they have answered.
        if (!wobba.mainThreadId) await refreshed;
        if (isHere()) open(wobba.id);
      },
    },
  });
}
