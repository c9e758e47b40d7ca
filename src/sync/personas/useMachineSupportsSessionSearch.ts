import { SESSION_SEARCH_CAPABILITY } from '../socket/daemonCapabilities';
import { useDaemonSupports } from '../store/machineHooks';

/** The machine can search what was written in its conversations. */
export function useMachineSupportsSessionSearch(machineId: string | null | undefined): boolean {
  return useDaemonSupports(machineId, SESSION_SEARCH_CAPABILITY);
}
