/** What the secure input dialog asks the user to type for a machine's vault: a master password, or the value of an entry. */
import { t } from '@/text';
import type { SecureInputRequest } from './secureInput';

const SETUP_MIN_LENGTH = 8;

/** The texts of this request and the next are looked up whenever they are read, so that an open dialog follows the language. */
export function vaultSetupRequest(): SecureInputRequest {
  return {
    action: 'init',
    get title() {
      return t('i18nFinal.createVault');
    },
    get message() {
      return t('i18nFinal.createVaultHint');
    },
    get placeholder() {
      return t('i18nFinal.masterPassword');
    },
    get confirmationPlaceholder() {
      return t('i18nFinal.confirmMasterPassword');
    },
    get submitLabel() {
      return t('i18nFinal.createVault');
    },
    minLength: SETUP_MIN_LENGTH,
  };
}

export function importedVaultUnlockRequest(): SecureInputRequest {
  return {
    action: 'unlock',
    get title() {
      return t('i18nFinal.unlockImportedVault');
    },
    get message() {
      return t('i18nFinal.unlockImportedVaultHint');
    },
    get placeholder() {
      return t('i18nFinal.legacyMasterPassword');
    },
    get submitLabel() {
      return t('i18nFinal.unlockImportedVault');
    },
  };
}

export function storeRequest(id: string, replaces: boolean): SecureInputRequest {
  return {
    action: 'set',
    replaces,
    title: t('settingsUi.storeSecret', { id }),
    message: t('settingsUi.valueHint'),
    placeholder: t('settingsUi.value'),
    submitLabel: t('settingsUi.store'),
    args: { id },
  };
}

export function reenterRequest(id: string): SecureInputRequest {
  return {
    action: 'set',
    replaces: true,
    title: t('settingsUi.reenterSecret', { id }),
    message: t('settingsUi.replaceHint'),
    placeholder: t('settingsUi.newValue'),
    submitLabel: t('settingsUi.overwrite'),
    args: { id },
  };
}

export function unlockRequest(message = t('settingsUi.unlockHint')): SecureInputRequest {
  return {
    action: 'unlock',
    title: t('settingsUi.unlockVault'),
    message,
    placeholder: t('settingsUi.passphrase'),
    submitLabel: t('settingsUi.vaultUnlock'),
  };
}
