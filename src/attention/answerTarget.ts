/** Where a request of an agent is answered, and what a machine says that doesn't know such requests. */
import type { RpcTarget } from '@/rpc/client';
import { errorText } from '@/utils/errorText';

const MISSING_METHOD =
  /RPC method not available|No handler registered|Unknown method|handler not registered/i;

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

export function isMissingMethodError(error: unknown): boolean {
  return MISSING_METHOD.test(errorText(error));
}
