/** The failure of a call to a machine that is off. */
import { errorText } from '@/utils/errorText';

const OFFLINE_WORDS = 'Target machine is offline: ';

/** The server knows that the machine is gone: trying again is no use. */
export class MachineOfflineError extends Error {
  override name = 'MachineOfflineError';
  readonly code = 'machine-offline';

  constructor(
    readonly machineId: string,
    /** Epoch ms, where the server told it. */
    readonly lastActiveAt: number | null,
  ) {
    super(OFFLINE_WORDS + machineId);
  }
}

/** Also true of a refusal that an operation made of the failure, which keeps nothing but its words. */
export function tellsOfOfflineMachine(error: unknown): boolean {
  return errorText(error).startsWith(OFFLINE_WORDS);
}
