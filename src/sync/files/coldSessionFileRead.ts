/** Reads the files of a session through its agent, and those of a sleeping one through its machine, which need not wake it. */
import { askMachine, askSession, type MachineAnswer, machineIdForSession } from '../ops/envelope';
import { isSessionActive } from '../session/sessionPresentation';
import { machineHasCapability } from '../socket/daemonCapabilities';
import type { RpcParams } from '../socket/localHost';
import { storage } from '../store/storage';

export const COLD_SESSION_FILE_READ_CAPABILITY = 'session-file-read-cold-v1';

/** The same operation has one name for the session and another one for its machine. */
export async function coldSessionFileRead(
  sessionId: string,
  sessionMethod: string,
  machineMethod: string,
  params: RpcParams,
): Promise<MachineAnswer> {
  const machineId = machineIdForSession(sessionId);
  if (!machineId || !machineHasCapability(machineId, COLD_SESSION_FILE_READ_CAPABILITY)) {
    return askSession(sessionId, sessionMethod, params);
  }
  const readOnMachine = () => askMachine(machineId, machineMethod, { sessionId, ...params });
  const session = storage.getState().sessions.get(sessionId);
  if (!session || !isSessionActive(session)) return readOnMachine();
  // The agent may have gone to sleep since the machine's last report.
  return askSession(sessionId, sessionMethod, params).catch(readOnMachine);
}
