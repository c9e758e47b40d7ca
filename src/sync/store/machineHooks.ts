/** Hooks for the user's machines. */
import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { isMachineOnline, isMachineReachable, presenceNow } from '@/sync/machines/machinePresence';
import { resolveTargetMachineId } from '@/sync/machines/machineSelection';
import { rememberEach } from '@/utils/remember';
import { enginePort } from './enginePort';
import { useLocalSetting } from './settingsHooks';
import { useStorage } from './storage';
import type { Machine, MachineSnapshot, StorageState } from './types';

type MachineId = string | null | undefined;

export type DaemonCapabilityStatus = 'unknown' | 'supported' | 'unsupported';

const NO_MACHINES: readonly Machine[] = [];

/** Online machines first, then the newest. It renders again at each heartbeat. */
export function useAllMachines(): readonly Machine[] {
  return useFromMachines((machines) => machines);
}

export function useMachine(machineId: MachineId): Machine | null {
  return useStorage(useShallow((state) => state.machines.get(machineId ?? '') ?? null));
}

export function useMachineSnapshot(machineId: MachineId): MachineSnapshot | null {
  return useStorage(useShallow((state) => state.machineSnapshots.get(machineId ?? '') ?? null));
}

/**
 * Null for an unknown machine. This device reaches its own machine without the server. Unlike `useMachine`, it doesn't
 * render again at each heartbeat.
 */
export function useIsMachineOnline(machineId: MachineId): boolean | null {
  return useStorage(({ machines, localMachineId }) => {
    const machine = machines.get(machineId ?? '');
    return machine ? isMachineReachable(machine, localMachineId) : null;
  });
}

/** The result of `derive` for the sorted machines. A heartbeat that doesn't change it causes no render. */
export function useFromMachines<T>(derive: (machines: readonly Machine[]) => T): T {
  return useStorage(
    useShallow(({ isDataReady, machines }) => derive(isDataReady ? fleetOrder(machines) : NO_MACHINES)),
  );
}

/** Sorted once for each change of the machines, and not at each write to the store, of which a stream causes many. */
export const fleetOrder = rememberEach(machinesInOrder);

/**
 * The machines of which one may be chosen for the user. Before the server has listed them all, that is only this computer:
 * without a network the list may never come. A machine that the user has chosen may still turn up.
 */
export function choosableMachines(state: StorageState): readonly Machine[] {
  const { isDataReady, machines, localMachineId, localSettings } = state;
  if (isDataReady) return fleetOrder(machines);
  const local = machines.get(localMachineId ?? '');
  const chosenId = localSettings.selectedMachineIdFilter;
  return local && (!chosenId || chosenId === local.id) ? [local] : NO_MACHINES;
}

export function useLocalMachineId(): string | null {
  return useStorage((state) => state.localMachineId);
}

/** "unknown" until the machine's daemon has answered. */
export function useDaemonCapabilityStatus(machineId: MachineId, capability: string): DaemonCapabilityStatus {
  return useStorage((state) => daemonCapabilityStatus(state, machineId, capability));
}

export function daemonCapabilityStatus(
  state: Pick<StorageState, 'daemonInfoByMachine'>,
  machineId: MachineId,
  capability: string,
): DaemonCapabilityStatus {
  const daemon = state.daemonInfoByMachine.get(machineId ?? '');
  if (!daemon) return 'unknown';
  return daemon.capabilities.includes(capability) ? 'supported' : 'unsupported';
}

/** All that the machine's daemon can do; null until it has answered. */
export function useMachineDaemonCapabilities(machineId: MachineId): readonly string[] | null {
  return useStorage((state) => state.daemonInfoByMachine.get(machineId ?? '')?.capabilities ?? null);
}

export function useDaemonSupports(machineId: MachineId, capability: string): boolean {
  return useDaemonCapabilityStatus(machineId, capability) === 'supported';
}

/** The machine on which a screen works: its route's, else the chosen one, else the one that fits best. */
export function useMachineFilter({ routeMachineId }: { routeMachineId?: MachineId } = {}): {
  machineId: string | undefined;
} {
  useEffect(() => enginePort.ensureLocalMachineId(), []);
  const selectedMachineIdFilter = useLocalSetting('selectedMachineIdFilter');
  const localMachineId = useLocalMachineId();
  const machineId = useStorage((state) =>
    resolveTargetMachineId({
      machines: choosableMachines(state),
      explicitMachineId: routeMachineId,
      selectedMachineIdFilter,
      localMachineId,
    }),
  );
  return { machineId };
}

/** The machines that the server reaches, in an order that heartbeats don't change. */
export function activeMachineIds(machines: StorageState['machines']): string[] {
  return [...machines.values()].flatMap(({ id, active }) => (active ? id : [])).sort();
}

export function machinesInOrder(machines: StorageState['machines']): Machine[] {
  const now = presenceNow();
  const rank = (machine: Machine) => (isMachineOnline(machine, now) ? 0 : 1);
  return [...machines.values()].sort((a, b) => rank(a) - rank(b) || b.createdAt - a.createdAt);
}
