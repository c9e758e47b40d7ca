/** Notices when a machine can be asked again, reads what the engine itself shows of it, and tells all others who read from it. */
import { isMachineReachable } from '@/utils/machineUtils';
import { apiSocket } from '../apiSocket';
import { announceMachineReturns } from '../machines/machineReturns';
import { storage } from '../store/storage';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { featurePorts } from './featurePorts';
import type { SyncMembers } from './syncMembers';

type Queues = Pick<SyncMembers, 'invalidatePendingQueue'>;

/**
 * The first connection and the first list of machines tell what is there, not what is back: whoever has asked by then waits
 * for the answer, or has it. Only after a failed call is there anything to read again.
 */
export function watchMachineReturns(sync: Queues): void {
  let reachable = reachableIds();
  let wasConnected = false;
  storage.subscribe(({ machines, localMachineId }, before) => {
    if (machines === before.machines && localMachineId === before.localMachineId) return;
    const previous = reachable;
    reachable = reachableIds();
    if (before.machines.size === 0 && !apiSocket.hasFailedCalls()) return;
    noteMachineReturns(sync, new Set([...reachable].filter((id) => !previous.has(id))));
  });
  apiSocket.onReconnected(() => {
    const isFirst = !wasConnected;
    wasConnected = true;
    if (!isFirst || apiSocket.hasFailedCalls()) noteMachineReturns(sync, reachableIds());
  });
}

export function noteMachineReturns(sync: Queues, machineIds: ReadonlySet<string>): void {
  if (machineIds.size === 0) return;
  const sessionIds = [...storage.getState().sessions.values()].flatMap(({ id, metadata }) =>
    machineIds.has(metadata?.machineId ?? '') ? id : [],
  );
  for (const id of sessionIds.filter(hasLiveSubscriber)) {
    featurePorts.invalidateGitStatus(id);
    sync.invalidatePendingQueue(id);
  }
  announceMachineReturns(machineIds, sessionIds);
}

function reachableIds(): ReadonlySet<string> {
  const { machines, localMachineId } = storage.getState();
  return new Set(
    [...machines.values()].flatMap((machine) =>
      isMachineReachable(machine, localMachineId) ? machine.id : [],
    ),
  );
}
