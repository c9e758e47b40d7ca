/** Where a request of an agent is answered. */
import type { RpcTarget } from '@/rpc/client';
import { activeMachineIds } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';

export type AnswerRouting = {
  /** The machine whose requests are listed. */
  listTarget: RpcTarget;
  localMachineId: string | null;
  /** Whether a host runs on this device. */
  hasLocalIpc: boolean;
};

export function resolveAnswerTarget({
  promptMachineId,
  localMachineId,
  hasLocalIpc,
  listTarget,
}: AnswerRouting & { promptMachineId: string | null }): RpcTarget {
  if (!promptMachineId) return listTarget;
  const isLocal = hasLocalIpc && (!localMachineId || localMachineId === promptMachineId);
  return isLocal ? 'local' : { machineId: promptMachineId };
}

/**
 * All machines whose requests are listed, since conversations on any of them may wait for an answer. A null id means
 * that the machine beside the app isn't known yet.
 */
export function listedMachines({
  listTarget,
  localMachineId,
}: AnswerRouting): { target: RpcTarget; machineId: string | null }[] {
  const machineId = listTarget === 'local' ? localMachineId : listTarget.machineId;
  const others = machineId ? activeMachineIds(storage.getState().machines) : [];
  return [
    { target: listTarget, machineId },
    ...others.flatMap((id) => (id === machineId ? [] : { target: { machineId: id }, machineId: id })),
  ];
}

/**
 * The machine of a conversation; undefined while it isn't known. Only requests of this machine belong in the conversation: any
 * other could ask there for a secret in the name of its agent.
 */
export function machineOfSession(state: Pick<StorageState, 'sessions'>, sessionId: string | null) {
  return state.sessions.get(sessionId ?? '')?.metadata?.machineId || undefined;
}

/** A request without a machine is answered where requests are listed. */
export function isOfMachine(
  request: { machineId: string | null },
  machineId: string | null | undefined,
): boolean {
  return !request.machineId || !machineId || request.machineId === machineId;
}
