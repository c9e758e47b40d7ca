/** One update of the background service of a machine, and its progress. */
import { z } from 'zod';
import { t } from '@/text';
import { optionalNumber, optionalText } from '@/utils/lenient';

export const MachineUpdateOperationSchema = z.object({
  /** One of the statuses of `machineUpdateStatusLabel`, or one that only newer servers know. */
  status: z.string(),
  targetVersion: optionalText,
  sourceVersion: optionalText,
  errorMessage: optionalText,
  /** In whole percent. */
  progress: optionalNumber,
});

export type MachineUpdateOperation = z.infer<typeof MachineUpdateOperationSchema>;

const IN_FLIGHT: ReadonlySet<string> = new Set([
  'queued',
  'checking',
  'downloading',
  'applying',
  'health-checking',
  'rolling-back',
]);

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
