/**
 * Detects when a machine can be reached again, refreshes the engine's own data of it, and notifies everybody else who reads
 * from it.
 */
import { isMachineReachable } from '@/sync/machines/machinePresence';
import { apiSocket } from '../apiSocket';
import { announceMachineReturns, announceServerReturn } from '../machines/machineReturns';
import { storage } from '../store/storage';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { featurePorts } from './featurePorts';
import type { SyncMembers } from './syncMembers';

type Sync = Pick<SyncMembers, 'invalidatePendingQueue' | 'refreshOpenSessionMessages'>;

/**
 * Machines that are found with the first connection or the first list haven't returned. But after a failed call some views
 * show a fallback and count as loaded: then everything is read again.
 */
export function watchMachineReturns(sync: Sync): void {
  let reachable = reachableIds();
  let wasConnected = false;
  storage.subscribe(({ machines, localMachineId }, before) => {
    if (machines === before.machines && localMachineId === before.localMachineId) return;
    const previous = reachable;
    reachable = reachableIds();
    const returned = new Set([...reachable].filter((id) => !previous.has(id)));
    noteMachineReturns(sync, returned, before.machines.size === 0 && !apiSocket.hasFailedCalls());
  });
  apiSocket.onReconnected(() => {
    // After this device has slept, no machine counts as reachable until the list is read again.
    reachable = reachableIds();
    noteMachineReturns(sync, reachable, !wasConnected && !apiSocket.hasFailedCalls());
    wasConnected = true;
    announceServerReturn();
  });
}

export function noteMachineReturns(sync: Sync, machineIds: ReadonlySet<string>, isInitial = false): void {
  if (machineIds.size === 0) return;
  const sessionIds = [...storage.getState().sessions.values()].flatMap(({ id, metadata }) =>
    machineIds.has(metadata?.machineId ?? '') ? id : [],
  );
  const openIds = sessionIds.filter(hasLiveSubscriber);
  for (const id of openIds) {
    sync.invalidatePendingQueue(id);
    // Git is slow in large folders, and at the start it is running already.
    if (!isInitial) featurePorts.invalidateGitStatus(id);
  }
  // What the agents wrote meanwhile has reached nobody. At the start, the transcripts are loading already.
  if (!isInitial) sync.refreshOpenSessionMessages('machine-return', openIds);
  announceMachineReturns(machineIds, sessionIds, isInitial);
}

function reachableIds(): ReadonlySet<string> {
  const { machines, localMachineId } = storage.getState();
  return new Set(
    [...machines.values()].flatMap((machine) =>
      isMachineReachable(machine, localMachineId) ? machine.id : [],
    ),
  );
}
