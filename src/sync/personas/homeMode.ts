/** Whether the home shows personas, the plain list of conversations, or waits to know which. */
import { hasLocalDaemon } from '@/platform/localDaemon';
import { isMachineReachable } from '@/sync/machines/machinePresence';
import { loadWobbaHomeSnapshot, wobbaHomeModeWithSnapshot } from '../cache/wobbaHomeSnapshot';
import { isAwaitingLocalDaemon } from '../localDaemonGate';
import { WOBBA_CAPABILITY } from '../socket/daemonCapabilities';
import { type DaemonCapabilityStatus, daemonCapabilityStatus } from '../store/machineHooks';
import type { StorageState } from '../store/types';
import { wobbaMachineIdFromState } from './wobbaStore';

export type WobbaHomeMode = 'wobba' | 'pending' | 'legacy';
export type WobbaCapabilityStatus = DaemonCapabilityStatus;
export type PendingHomeView = 'connecting' | 'offline';

/** What a machine reported earlier counts only while the machine can be reached. */
export function wobbaCapabilityFor(status: WobbaCapabilityStatus, reachable: boolean): WobbaCapabilityStatus {
  // A 'supported' reported by a machine that is now unreachable becomes 'unknown', so the home
  // goes to 'pending' and not to 'legacy'.
  return reachable ? status : 'unknown';
}

export function resolveWobbaHome(capability: WobbaCapabilityStatus): WobbaHomeMode {
  if (capability === 'unknown') return 'pending';
  return capability === 'supported' ? 'wobba' : 'legacy';
}

/**
 * With a machine id, only the capability decides, and the other two flags are ignored. Without
 * one, the capability is ignored: ('', true, 'supported', true) gives 'pending', because a local
 * daemon may still supply the id.
 */
export function resolveWobbaHomeFor(
  machineId: string,
  dataReady: boolean,
  capability: WobbaCapabilityStatus,
  awaitingLocalDaemon = false,
): WobbaHomeMode {
  if (machineId) return resolveWobbaHome(capability);
  return dataReady && !awaitingLocalDaemon ? 'legacy' : 'pending';
}

export function pendingHomeView(input: {
  machineId: string;
  awaitingLocalDaemon: boolean;
  isLocalMachine: boolean;
  machineOnline: boolean;
}): PendingHomeView {
  // One of these reasons is enough to keep waiting. An empty machineId also gives 'connecting',
  // even when all three are false, since no known machine could be called offline.
  const mayStillAnswer = input.awaitingLocalDaemon || input.isLocalMachine || input.machineOnline;
  return input.machineId && !mayStillAnswer ? 'offline' : 'connecting';
}

/** For code outside components. It sends no request. */
export function wobbaHomeModeFromState(state: StorageState): WobbaHomeMode {
  const machineId = wobbaMachineIdFromState(state);
  const capability = wobbaCapabilityFor(
    daemonCapabilityStatus(state, machineId, WOBBA_CAPABILITY),
    canReachMachine(state, machineId),
  );
  // The mode is settled from live state first, and a snapshot is looked up only if that leaves it
  // 'pending'. The && keeps the other modes from loading one.
  const mode = resolveWobbaHomeFor(machineId, state.isDataReady, capability, awaitsLocalDaemon(state));
  const hasSnapshot = mode === 'pending' && loadWobbaHomeSnapshot(machineId) !== null;
  return wobbaHomeModeWithSnapshot(mode, capability, hasSnapshot).mode;
}

/** This device's own machine can be reached before any list contains it. */
export function canReachMachine({ machines, localMachineId }: StorageState, machineId: string): boolean {
  // An entry in the list takes precedence, even for this device's own machine. The comparison of
  // ids decides only while the entry is absent.
  const machine = machines.get(machineId);
  return machine ? isMachineReachable(machine, localMachineId) : machineId === localMachineId;
}

export function awaitsLocalDaemon({ localMachineId }: StorageState): boolean {
  return isAwaitingLocalDaemon({ hasLocalDaemon: hasLocalDaemon(), localMachineId });
}
