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
 * The machines whose requests are listed: conversations of the others wait for their answers too. Without an id it isn't
 * known yet which machine the app runs beside.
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
