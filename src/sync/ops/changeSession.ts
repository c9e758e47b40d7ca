import type { IncomingSession } from '../store/types';
import { confirmChange, orGone } from './confirmChange';
import type { MachineAnswer } from './envelope';
import { machineGetSession } from './sessionLists';

/**
 * Changes a single session. If the answer is lost, the session itself shows whether it was done. `name` must name all that
 * the change does.
 */
export function changeSession(
  { machineId, sessionId, name }: { machineId: string | null; sessionId: string; name: unknown },
  change: () => Promise<MachineAnswer>,
  /** Gets null if the machine doesn't have the session. */
  isDone: (session: IncomingSession | null) => boolean,
): Promise<MachineAnswer> {
  const find = async () =>
    machineId !== null && isDone(await machineGetSession(machineId, sessionId)) && { success: true };
  const isRemoval = isDone(null);
  return confirmChange(
    JSON.stringify([machineId, sessionId, name]),
    isRemoval ? () => orGone(change, find) : change,
    find,
  );
}
