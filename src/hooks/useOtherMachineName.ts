import { machineName } from '@/sync/machines/machineName';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useMachine } from '@/sync/store/machineHooks';

/** The name of a page's machine, if the sidebar names another: nothing else on screen would tell. */
export function useOtherMachineName(machineId: string | undefined): string | undefined {
  const machine = useMachine(machineId);
  const named = useWobbaMachineId();
  return machine && named && named !== machineId ? machineName(machine) : undefined;
}
