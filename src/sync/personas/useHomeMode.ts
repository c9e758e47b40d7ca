/** The persona machine's support for personas, and the home that follows from it, for screens. */
import { useEffect } from 'react';
import { isMachineOnline } from '@/sync/machines/machinePresence';
import { mobileCacheGeneration } from '../cache/cacheScope';
import {
  forgetWobbaHomeSnapshot,
  loadWobbaHomeSnapshot,
  wobbaHomeModeWithSnapshot,
} from '../cache/wobbaHomeSnapshot';
import { WobbaSchema } from '../ops/wobbas';
import { WOBBA_CAPABILITY } from '../socket/daemonCapabilities';
import { fetchDaemonHello } from '../socket/daemonHello';
import { useDaemonCapabilityStatus } from '../store/machineHooks';
import { useStorage } from '../store/storage';
import {
  awaitsLocalDaemon,
  canReachMachine,
  type PendingHomeView,
  pendingHomeView,
  resolveWobbaHomeFor,
  type WobbaCapabilityStatus,
  type WobbaHomeMode,
  wobbaCapabilityFor,
} from './homeMode';
import { useWobbaMachineId } from './useWobbas';
import type { WobbaRecord } from './wobbaRecords';
import { useWobbaStore } from './wobbaStore';

type MachineId = string | null | undefined;
type HomeSnapshot = { savedAt: number; wobba: WobbaRecord };

/** Asks the machine when it can be reached and has not reported the capability yet. */
export function useWobbaCapability(machineId: MachineId): WobbaCapabilityStatus {
  const status = useDaemonCapabilityStatus(machineId, WOBBA_CAPABILITY);
  const reachable = useStorage((state) => canReachMachine(state, machineId ?? ''));
  useEffect(() => {
    if (machineId && reachable && status === 'unknown') void fetchDaemonHello(machineId);
  }, [machineId, reachable, status]);
  return wobbaCapabilityFor(status, reachable);
}

/** Whether the persona machine can be reached and has said that it has personas. */
export function useWobbaSupported(): boolean {
  return useWobbaCapability(useWobbaMachineId()) === 'supported';
}

/** The default persona as the machine opened it last. All are forgotten once the machine says that it has no personas. */
export function useWobbaHomeSnapshot(machineId: MachineId): HomeSnapshot | null {
  const unsupported = useDaemonCapabilityStatus(machineId, WOBBA_CAPABILITY) === 'unsupported';
  useEffect(() => {
    if (!machineId || !unsupported || !loadWobbaHomeSnapshot(machineId)) return;
    forgetWobbaHomeSnapshot(machineId);
    const { machineId: boundId, setWobbas, noteSnapshotChanged } = useWobbaStore.getState();
    if (boundId === machineId) setWobbas([]);
    noteSnapshotChanged();
  }, [machineId, unsupported]);
  return useWobbaStore((state) =>
    machineId && !unsupported ? snapshotOf(machineId, state.snapshotVersion) : null,
  );
}

export function useWobbaHomeMode(): WobbaHomeMode {
  const machineId = useWobbaMachineId();
  const capability = useWobbaCapability(machineId);
  const mode = useStorage((state) =>
    resolveWobbaHomeFor(machineId, state.isDataReady, capability, awaitsLocalDaemon(state)),
  );
  const snapshot = useWobbaHomeSnapshot(machineId);
  return wobbaHomeModeWithSnapshot(mode, capability, snapshot !== null).mode;
}

export function usePendingHomeView(): PendingHomeView {
  const machineId = useWobbaMachineId();
  return useStorage((state) => {
    const machine = state.machines.get(machineId);
    return pendingHomeView({
      machineId,
      awaitingLocalDaemon: awaitsLocalDaemon(state),
      isLocalMachine: machineId === state.localMachineId,
      // Nothing is known yet of one that only this device remembers.
      machineOnline: !machine || isMachineOnline(machine),
    });
  });
}

const snapshots = new Map<string, { stamp: string; snapshot: HomeSnapshot | null }>();

/** Reads the device once for all screens, and again when the snapshot or the account has changed. */
function snapshotOf(machineId: string, version: number): HomeSnapshot | null {
  const stamp = `${mobileCacheGeneration()}:${version}`;
  const cached = snapshots.get(machineId);
  if (cached?.stamp === stamp) return cached.snapshot;
  const stored = loadWobbaHomeSnapshot(machineId);
  const snapshot = stored && { savedAt: stored.savedAt, wobba: WobbaSchema.parse(stored.wobba) };
  snapshots.set(machineId, { stamp, snapshot });
  return snapshot;
}
