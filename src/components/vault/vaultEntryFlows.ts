/** The dialogs that open before an entry of the vault is added, replaced, described or deleted. */
import { Modal } from '@/modal';
import { askAbout } from '@/sync/machines/machineInWords';
import { mayReplaceSecret } from '@/sync/vault/mayReplaceSecret';
import { type VaultEntry, validateSecretId } from '@/sync/vault/vaultRecords';
import { t } from '@/text';

type NewSecret = { id: string; purpose: string | null; replaces: boolean };

/** Null when the user cancels. */
export async function askNewSecret(machineId: string): Promise<NewSecret | null> {
  const name = await Modal.prompt(t('settingsUi.addSecret'), t('settingsUi.nameFirst'), {
    placeholder: t('settingsUi.nameExample'),
    confirmText: t('settingsUi.next'),
  });
  if (name === null) return null;
  const id = name.trim();
  const mistake = validateSecretId(id);
  if (mistake) {
    Modal.alert(t('settingsUi.nameInvalid'), mistake);
    return null;
  }
  const use = await mayReplaceSecret(machineId, id);
  if (!use) return null;
  const purpose = await Modal.prompt(t('settingsUi.optionalPurpose'), t('settingsUi.purposeHint'), {
    placeholder: t('settingsUi.purposeExample'),
    confirmText: t('settingsUi.next'),
    cancelText: t('settingsUi.skip'),
  });
  return { id, purpose: purpose?.trim() ? purpose : null, replaces: use === 'replace' };
}

/** The text as typed, which may be empty; null when the user cancels. */
export function askPurpose({ description }: VaultEntry): Promise<string | null> {
  return Modal.prompt(t('settingsUi.purpose'), t('settingsUi.purposeClearHint'), {
    defaultValue: description ?? '',
    placeholder: t('settingsUi.purposeDescription'),
    confirmText: t('common.save'),
  });
}

export function confirmSecretDeletion(machineId: string | undefined, id: string): Promise<boolean> {
  const question = askAbout(machineId, t('settingsUi.deleteSecretWarning', { id }));
  return Modal.confirm(t('settingsUi.deleteSecret'), question, {
    confirmText: t('common.delete'),
    destructive: true,
  });
}
