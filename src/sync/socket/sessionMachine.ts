/** Finds the machine to which a session's calls go. */
import { isMachineOnline } from '@/sync/machines/machinePresence';
import { isMachineThisComputer } from '../daemonTransport';
import { storage } from '../store/storage';
import { normalizeSessionRpcId } from './rpcAnswers';

export function storedSessionMachineId(sessionId: string): string | null {
  const { sessions } = storage.getState();
  const { sessionId: plainId, embeddedMachineId } = normalizeSessionRpcId(sessionId);
  return (
    sessions.get(sessionId)?.metadata?.machineId ||
    sessions.get(plainId)?.metadata?.machineId ||
    embeddedMachineId
  );
}

/** The session's own machine, or while that is offline another one that is there. */
export async function resolveSessionMachineId(sessionId: string): Promise<string | null> {
  const machineId = storedSessionMachineId(sessionId);
  const { machines, localSettings } = storage.getState();
  const { selectedMachineIdFilter } = localSettings;
  if (!machineId) return selectedMachineIdFilter || null;
  const machine = machines.get(machineId);
  // What the server reports of this computer doesn't matter, since its daemon is called directly.
  if (!machine || isMachineOnline(machine) || (await isMachineThisComputer(machineId))) return machineId;
  const chosen = machines.get(selectedMachineIdFilter ?? '');
  const online = [...(chosen ? [chosen] : []), ...machines.values()].find((other) => isMachineOnline(other));
  return online?.id ?? machineId;
}

export function isMachineKnownOffline(machineId: string): boolean {
  const machine = storage.getState().machines.get(machineId);
  return machine !== undefined && !isMachineOnline(machine);
}
