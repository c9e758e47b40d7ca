import { storage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { t } from '@/text';
import { getMachineDisplayName } from './getMachineDisplayName';

/** "Computer: …", or empty where the account has no other that could be meant. */
export function machineInWords(
  { machines }: Pick<StorageState, 'machines'>,
  machineId: string | null | undefined,
): string {
  if (!machineId || machines.size < 2) return '';
  const name = getMachineDisplayName(machines.get(machineId) ?? { id: machineId });
  return t('storage.machineSectionTitle', { name });
}

/** For `Modal.confirm`: the question, and the machine on which the answer changes something. */
export function askAbout(machineId: string | null | undefined, question = ''): string {
  return [question, machineInWords(storage.getState(), machineId)].filter(Boolean).join('\n\n');
}
