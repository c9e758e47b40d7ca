/** Tells what waits on this device whether its machine can be reached. */
import { apiSocket } from '../apiSocket';
import { isMachineKnownOffline } from '../socket/sessionMachine';
import { storage } from '../store/storage';

/**
 * Whether a call would be in vain, since the connection or the machine is known to be away. Each change of this is one of the
 * store.
 */
export function isOutOfReach(machineId: string | null): boolean {
  // This device reaches its own machine without the server.
  if (machineId && machineId === storage.getState().localMachineId) return false;
  return apiSocket.reconnectCatchUpPending() || (!!machineId && isMachineKnownOffline(machineId));
}

/** Null while the machine can be reached; else resolves once it can be again. */
export function untilReached(machineId: string): Promise<void> | null {
  if (!isOutOfReach(machineId)) return null;
  return new Promise((resolve) => {
    const stop = storage.subscribe(() => {
      if (isOutOfReach(machineId)) return;
      stop();
      resolve();
    });
  });
}
