import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { Modal } from '@/modal';
import { readDiskPressure, shouldSoftBlock } from '@/sync/machines/diskPressure';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { diskSize } from './diskPressure';

/** Asks the user before new work starts on a machine whose disk is nearly full. Resolves with whether to go on. */
export async function gateOnCriticalDisk(machineId: string | null | undefined): Promise<boolean> {
  const pressure = readDiskPressure(storage.getState().machineSnapshots.get(machineId ?? '')?.diskPressure);
  if (!shouldSoftBlock(pressure)) return true;

  const { label, freeBytes = 0 } = pressure?.worst ?? {};
  const goOn = await Modal.confirm(
    t('storage.diskSoftBlockTitle'),
    t('storage.diskSoftBlockBody', { disk: label || '?', free: diskSize(freeBytes) }),
    { cancelText: t('storage.diskSoftBlockCleanFirst'), confirmText: t('storage.diskSoftBlockContinue') },
  );
  if (goOn) return true;
  try {
    // Without the machine's id, the page would open for the machine that is currently selected.
    navigateToSettings('storage', { machineId });
  } catch (error) {
    frontendLog(`[diskGate] the storage page did not open: ${errorText(error)}`, 'warn');
  }
  return false;
}
