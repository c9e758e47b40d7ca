/** Notices when a machine can be asked again, reads what the engine itself shows of it, and tells all others who read from it. */
import { isMachineReachable } from '@/sync/machines/machinePresence';
import { apiSocket } from '../apiSocket';
import { announceMachineReturns } from '../machines/machineReturns';
import { storage } from '../store/storage';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { featurePorts } from './featurePorts';
import type { SyncMembers } from './syncMembers';

type Queues = Pick<SyncMembers, 'invalidatePendingQueue'>;

/**
 * The first connection and the first list of machines tell what is there, not what is back. But after a failed call some
 * views show a stand-in for the answer and count as loaded: then everything is read again.
 */
export function watchMachineReturns(sync: Queues): void {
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
    noteMachineReturns(sync, reachableIds(), !wasConnected && !apiSocket.hasFailedCalls());
    wasConnected = true;
  });
}

export function noteMachineReturns(sync: Queues, machineIds: ReadonlySet<string>, isFirstNews = false): void {
  if (machineIds.size === 0) return;
  const sessionIds = [...storage.getState().sessions.values()].flatMap(({ id, metadata }) =>
    machineIds.has(metadata?.machineId ?? '') ? id : [],
  );
  for (const id of sessionIds.filter(hasLiveSubscriber)) {
    sync.invalidatePendingQueue(id);
    // In a large folder git takes its time, and at the start it is at work already.
    if (!isFirstNews) featurePorts.invalidateGitStatus(id);
  }
  announceMachineReturns(machineIds, sessionIds, isFirstNews);
}

function reachableIds(): ReadonlySet<string> {
  const { machines, localMachineId } = storage.getState();
  return new Set(
    [...machines.values()].flatMap((machine) =>
      isMachineReachable(machine, localMachineId) ? machine.id : [],
    ),
  );
}
