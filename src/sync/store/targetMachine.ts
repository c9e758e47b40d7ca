/** Which machine the parts of the app use that belong to no screen: a selector for `useStorage`. */
import { resolveTargetMachineId } from '@/sync/machines/machineSelection';
import { rememberEach } from '@/utils/remember';
import { fleetOrder } from './machineHooks';
import type { StorageState } from './types';

const sessionMachineIds = rememberEach((sessions: StorageState['sessions']) => [
  ...new Set([...sessions.values()].flatMap(({ metadata }) => metadata?.machineId || [])),
]);

/** An id, and not the machine's record: that changes with each of its signs of life. */
export function targetMachineId(state: StorageState): string | undefined {
  const { isDataReady, machines, localSettings, localMachineId, sessions } = state;
  return resolveTargetMachineId({
    machines: isDataReady ? fleetOrder(machines) : [],
    selectedMachineIdFilter: localSettings.selectedMachineIdFilter,
    localMachineId,
    // Sessions change with every message, and are seldom needed to tell the machine.
    get sessionMachineIds() {
      return sessionMachineIds(sessions);
    },
  });
}
