/** The failure of a call to a machine that is off. */
import { RpcError } from '@/utils/rpcError';

/** The server knows that the machine is gone: trying again is no use. */
export class MachineOfflineError extends RpcError {
  override name = 'MachineOfflineError';
  readonly code = 'machine-offline';

  constructor(
    readonly machineId: string,
    /** Epoch ms, where the server told it. */
    readonly lastActiveAt: number | null,
  ) {
    super('machine-offline', `Target machine is offline: ${machineId}`);
  }
}
