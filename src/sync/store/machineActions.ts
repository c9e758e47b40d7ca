/** Store actions for machines and for what their daemons report. */

import { withEntry, withoutEntry } from '@/utils/mapEntries';
import { noteTime } from '@/utils/otherClocks';
import { noteMachineSnapshot } from '../machines/machineSnapshotFreshness';
import type { MachineActions, StorageGet, StorageSet } from './actionTypes';

export function createMachineActions(set: StorageSet, get: StorageGet): MachineActions {
  return {
    applyMachines: (machines, replace = false) => {
      const given = machines.map((machine) => [machine.id, machine] as const);
      // A later entry wins over an earlier one with the same id and keeps its place in the map.
      // With `replace`, an empty list removes all machines.
      set((state) => ({ machines: new Map(replace ? given : [...state.machines, ...given]) }));
    },

    deleteMachine: (machineId) => {
      // Leaving early for an unknown id avoids a write that would notify subscribers of nothing.
      if (!get().machines.has(machineId)) return;
      set((state) => ({ machines: withoutEntry(state.machines, machineId) }));
    },

    setLocalMachineId: (localMachineId) => {
      if (get().localMachineId !== localMachineId) set({ localMachineId });
    },

    applyMachineSnapshot: (machineId, snapshot) => {
      noteMachineSnapshot(machineId);
      // The snapshot may carry the time at which it was fetched; it is noted under the machine's
      // id only if it is a number.
      if (typeof snapshot.fetchedAtMs === 'number') noteTime(machineId, snapshot.fetchedAtMs);
      set((state) => ({ machineSnapshots: withEntry(state.machineSnapshots, machineId, snapshot) }));
    },

    applyDaemonInfo: (machineId, info) =>
      set((state) => ({ daemonInfoByMachine: withEntry(state.daemonInfoByMachine, machineId, info) })),

    applyVendorQuota: (machineId, quotaByVendor) => {
      // The colon ends the id: `a:` matches `a:claude` but not `ab:claude`. A vendor missing from
      // the new report loses its entry, and an empty report removes all of the machine's entries.
      const prefix = `${machineId}:`;
      set((state) => ({
        vendorQuota: new Map([
          ...[...state.vendorQuota].filter(([key]) => !key.startsWith(prefix)),
          ...Object.entries(quotaByVendor).map(([vendor, quota]) => [prefix + vendor, quota] as const),
        ]),
      }));
    },
  };
}
