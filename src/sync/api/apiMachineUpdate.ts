/** The update of a machine's background service: the server keeps what is installed and offered, and runs the update. */
import { z } from 'zod';
import { t } from '@/text';
import { isJsonObject } from '@/utils/json';
import { lenient, optionalFlag, optionalNumber, optionalText } from '@/utils/lenient';
import { requireServerUrl } from '../server/serverConfig';
import { authedFetch } from './authedFetch';

const OperationSchema = z.object({
  /** One of the statuses of `machineUpdateStatusLabel`, or one that only newer servers know. */
  status: z.string(),
  targetVersion: optionalText,
  sourceVersion: optionalText,
  errorMessage: optionalText,
  /** In whole percent. */
  progress: optionalNumber,
});

const StateSchema = z.object({
  /** Anything but false and null says that the machine can be updated from afar. */
  target: z.unknown().optional(),
  installedVersion: optionalText,
  availableVersion: optionalText,
  updateAvailable: optionalFlag,
  /** Why the machine can't update itself. */
  updateBlocked: optionalText,
  /** The release channel that the machine tries out. */
  candidateId: optionalText,
  /** The latest one, which may be over. */
  operation: lenient(OperationSchema),
});

export type MachineUpdateOperation = z.infer<typeof OperationSchema>;
export type MachineUpdateState = z.infer<typeof StateSchema>;

const IN_FLIGHT: ReadonlySet<string> = new Set([
  'queued',
  'checking',
  'downloading',
  'applying',
  'health-checking',
  'rolling-back',
]);

export class MachineUpdateApiError extends Error {
  override name = 'MachineUpdateApiError';
  constructor(
    message: string,
    readonly code: string,
    readonly status: number,
  ) {
    super(message);
  }
}

export async function fetchMachineUpdate(machineId: string): Promise<MachineUpdateState> {
  const response = await authedFetch(updateUrl(machineId));
  return StateSchema.parse(await parseOrThrow(response, 'machine-update'));
}

/** Never repeated: a request that seems to have failed may have started the update. */
export async function startMachineUpdate(machineId: string): Promise<unknown> {
  const response = await authedFetch(updateUrl(machineId), {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: '{}',
  });
  return parseOrThrow(response, 'start-machine-update');
}

export function isMachineUpdateInFlight(operation: MachineUpdateOperation | null | undefined): boolean {
  return !!operation && IN_FLIGHT.has(operation.status);
}

export function machineUpdateStatusLabel(operation: MachineUpdateOperation): string {
  const { status, targetVersion = '', sourceVersion, errorMessage } = operation;
  switch (status) {
    case 'queued':
      return t('i18nOther.updateQueued');
    case 'checking':
      return t('i18nOther.updateChecking');
    case 'downloading':
      return t('i18nOther.updateDownloading');
    case 'applying':
      return t('i18nOther.updateApplying');
    case 'health-checking':
      return t('i18nOther.updateVerifying');
    case 'succeeded':
      return t('i18nOther.updateSucceeded', { version: targetVersion });
    case 'failed':
      return errorMessage || t('i18nOther.updateFailed');
    case 'rolling-back':
      return t('i18nOther.updateRollback');
    case 'rolled-back':
      return t('i18nOther.updateRolledBack', { version: sourceVersion || t('i18nOther.previousVersion') });
    case 'rollback-failed':
      return errorMessage || t('i18nOther.updateRecoveryFailed');
    default:
      return status;
  }
}

function updateUrl(machineId: string): string {
  return `${requireServerUrl()}/v1/machines/${machineId}/update`;
}

async function parseOrThrow(response: Response, label: string): Promise<unknown> {
  if (response.ok) return response.json();
  const body: unknown = await response.json().catch(() => null);
  const { error, code } = isJsonObject(body) ? body : {};
  throw new MachineUpdateApiError(
    typeof error === 'string' && error ? error : `${label}: ${response.status}`,
    typeof code === 'string' && code ? code : 'Unknown',
    response.status,
  );
}
