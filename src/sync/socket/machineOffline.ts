/** The failure of a call to a machine that is off. */
import { RpcError } from '@/utils/rpcError';

/** The server knows that the machine is offline, so that a retry is no use. */
export class MachineOfflineError extends RpcError {
  override name = 'MachineOfflineError';
  readonly code = 'machine-offline';

  constructor(
    readonly machineId: string,
    /** In epoch ms, if the server knows it. */
    readonly lastActiveAt: number | null,
  ) {
    super('machine-offline', `Target machine is offline: ${machineId}`);
  }
}
