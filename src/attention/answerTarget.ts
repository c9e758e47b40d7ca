/** Where a request of an agent is answered. */
import type { RpcTarget } from '@/rpc/client';
import { activeMachineIds } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';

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
