import { storage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { t } from '@/text';
import { getMachineDisplayName } from './getMachineDisplayName';

type NamingState = Pick<StorageState, 'machines' | 'isDataReady' | 'localMachineId'>;

/** "Computer: …", or empty where the account has no other that could be meant. */
export function machineInWords(
  { machines, isDataReady, localMachineId }: NamingState,
  machineId: string | null | undefined,
): string {
  if (!machineId) return '';
  const machine = machines.get(machineId);
  // A page keeps its machine, also when another device removes it, and would otherwise pass for the remaining one's.
  if (!machine && isDataReady && machineId !== localMachineId) return t('i18nOther.machineMissing');
  if (machines.size < 2) return '';
  return t('storage.machineSectionTitle', { name: getMachineDisplayName(machine ?? { id: machineId }) });
}

/** For `Modal.confirm`: the question, and the machine on which the answer changes something. */
export function askAbout(machineId: string | null | undefined, question = ''): string {
  return [question, machineInWords(storage.getState(), machineId)].filter(Boolean).join('\n\n');
}
