import { hasLocalDaemon } from '@/platform/localDaemon';
import { isAwaitingLocalDaemon } from '@/sync/localDaemonGate';
import { useLocalMachineId, useMachineFilter } from '@/sync/store/machineHooks';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import { type MachineOnboardingState, resolveMachineOnboardingState } from './machineOnboardingState';

export function useMachineOnboardingState(): MachineOnboardingState {
  const { machineId } = useMachineFilter();
  const awaitingLocalDaemon = isAwaitingLocalDaemon({
    hasLocalDaemon: hasLocalDaemon(),
    localMachineId: useLocalMachineId(),
  });
  return resolveMachineOnboardingState({ machineId, awaitingLocalDaemon, isDataReady: useIsDataReady() });
}
