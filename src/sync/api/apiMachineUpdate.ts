/** The update of a machine's background service: the server keeps what is installed and offered, and runs the update. */
import { z } from 'zod';
import { MachineUpdateOperationSchema } from '@/sync/machines/machineUpdateOperation';
import { lenient, optionalFlag, optionalText } from '@/utils/lenient';
import { requireServerUrl } from '../server/serverConfig';
import { authedFetch } from './authedFetch';
import { readServerAnswer, ServerAnswerError } from './readServerAnswer';

const StateSchema = z.object({
  /** Any value but false and null means that the machine can be updated remotely. */
  target: z.unknown().optional(),
  installedVersion: optionalText,
  availableVersion: optionalText,
  updateAvailable: optionalFlag,
  /** Why the machine can't update itself. */
  updateBlocked: optionalText,
  /** The release channel that the machine tries out. */
  candidateId: optionalText,
  /** The latest update, which may have ended. */
  operation: lenient(MachineUpdateOperationSchema),
});

export type MachineUpdateState = z.infer<typeof StateSchema>;

export class MachineUpdateApiError extends ServerAnswerError {
  override name = 'MachineUpdateApiError';
}

export async function fetchMachineUpdate(machineId: string): Promise<MachineUpdateState> {
  const response = await authedFetch(updateUrl(machineId));
  return StateSchema.parse(await readServerAnswer(response, 'machine-update', MachineUpdateApiError));
}

/** Never repeated: a request that seems to have failed may have started the update, whose state then tells. */
export async function startMachineUpdate(machineId: string): Promise<unknown> {
  const response = await authedFetch(updateUrl(machineId), {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: '{}',
  });
  return readServerAnswer(response, 'start-machine-update', MachineUpdateApiError);
}

function updateUrl(machineId: string): string {
  return `${requireServerUrl()}/v1/machines/${machineId}/update`;
}
