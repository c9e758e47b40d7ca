/** Selects the machine for those parts of the app that belong to no screen. */
import { resolveTargetMachineId } from '@/sync/machines/machineSelection';
import { rememberEach } from '@/utils/remember';
import { choosableMachines } from './machineHooks';
import type { StorageState } from './types';

const sessionMachineIds = rememberEach((sessions: StorageState['sessions']) => [
  ...new Set([...sessions.values()].flatMap(({ metadata }) => metadata?.machineId || [])),
]);

/** Returns the id, since the machine's record changes with each heartbeat. */
export function targetMachineId(state: StorageState): string | undefined {
  const { localSettings, localMachineId, sessions } = state;
  return resolveTargetMachineId({
    machines: choosableMachines(state),
    selectedMachineIdFilter: localSettings.selectedMachineIdFilter,
    localMachineId,
    // A getter, since sessions change with every message and are seldom needed to choose the machine.
    get sessionMachineIds() {
      return sessionMachineIds(sessions);
    },
  });
}
