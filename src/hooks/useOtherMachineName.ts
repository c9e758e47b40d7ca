import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useMachine } from '@/sync/store/machineHooks';

/** The name of a page's machine if the sidebar names another one, since nothing else on screen would show it. */
export function useOtherMachineName(machineId: string | undefined): string | undefined {
  const machine = useMachine(machineId);
  const named = useWobbaMachineId();
  return machine && named && named !== machineId ? getMachineDisplayName(machine) : undefined;
}
