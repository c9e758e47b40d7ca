/** The machines among which the user chooses one whose models are shown. */
import type { Machine } from '@/sync/store/types';
import { machineName } from '@/utils/machineName';
import { isMachineOnline } from '@/utils/machineUtils';

export type MachinePickerEntry = {
  id: string;
  name: string;
  online: boolean;
  /** The app runs on it. */
  here: boolean;
};

export function machinePickerEntries(
  machines: readonly Machine[],
  localMachineId: string | null,
): MachinePickerEntry[] {
  return machines.map((machine) => ({
    id: machine.id,
    name: machineName(machine),
    online: isMachineOnline(machine),
    here: machine.id === localMachineId,
  }));
}
