import { Modal } from '@/modal/modalManager';
import { t } from '@/text';
import { revealHidden } from '@/utils/revealHidden';
import { askAbout } from '../machines/machineInWords';
import { fetchVaultEntries } from './vaultClient';

/**
 * Call it before anything is stored under a name, which another window or an agent may have used by then. "new" means that
 * the vault has no such entry now; null, that the user keeps the one that it has.
 */
export async function mayReplaceSecret(machineId: string, id: string): Promise<'new' | 'replace' | null> {
  const entries = await fetchVaultEntries(machineId);
  if (!entries.some((entry) => entry.id === id)) return 'new';
  const question = askAbout(machineId, revealHidden(t('settingsUi.duplicateSecret', { id })));
  const options = { confirmText: t('settingsUi.overwrite'), destructive: true };
  return (await Modal.confirm(t('settingsUi.duplicateName'), question, options)) ? 'replace' : null;
}
