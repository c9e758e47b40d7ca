/** The dialogs of the account page for changing sign-in methods and deleting the account. */
import type { AuthContextValue } from '@/auth/AuthContext';
import { Modal } from '@/modal';
import {
  canUnbindLoginMethod,
  deleteAccount,
  disconnectAppleAccount,
  disconnectGitHub,
  disconnectWechat,
  type LoginMethods,
  setAccountPassword,
} from '@/sync/api/apiServices';
import type { Profile } from '@/sync/settings/profile';
import { sync } from '@/sync/sync';
import { type TextKey, t } from '@/text';

type Logout = AuthContextValue['logout'];

const WRONG_PASSWORD = 'current_password_invalid';

const PASSWORD_REFUSALS: ReadonlyMap<string, TextKey> = new Map([
  ['email_taken', 'settingsAccount.errEmailTaken'],
  ['weak_password', 'settingsAccount.errWeakPassword'],
  [WRONG_PASSWORD, 'settingsAccount.errCurrentPassword'],
]);

/** Changes nothing if the user cancels a prompt or leaves it empty. */
export async function changePassword({ email: knownEmail, hasPassword }: Profile): Promise<void> {
  let email: string | undefined;
  if (!knownEmail) {
    const typed = await Modal.prompt(t('settingsAccount.setEmailTitle'), t('settingsAccount.setEmailBody'), {
      inputType: 'email-address',
      placeholder: 'you@example.com',
    });
    email = typed?.trim();
    if (!email) return;
  }
  let currentPassword: string | undefined;
  if (hasPassword) {
    const title = t('settingsAccount.currentPasswordTitle');
    currentPassword = (await Modal.prompt(title, undefined, { inputType: 'secure-text' })) ?? '';
    if (!currentPassword) return;
  }
  const password = await Modal.prompt(
    t('settingsAccount.newPasswordTitle'),
    t('settingsAccount.newPasswordBody'),
    { inputType: 'secure-text' },
  );
  if (!password) return;

  const result = await setAccountPassword({ password, email, currentPassword });
  if (!result.ok) {
    const known = PASSWORD_REFUSALS.get(result.error);
    return Modal.alert(t('common.error'), known ? t(known) : result.error);
  }
  await sync.refreshProfile();
  const { pendingEmail } = result;
  Modal.alert(
    t('settingsAccount.passwordSetTitle'),
    pendingEmail
      ? t('settingsAccount.passwordSetVerify', { email: pendingEmail })
      : t('settingsAccount.passwordSetDone'),
  );
}

/** Changes something that the profile shows, which is then read again: after a failure, too, the change may have been made. */
export function changeProfile(change: () => Promise<unknown>): Promise<unknown> {
  return change().finally(() => sync.refreshProfile());
}

function loginMethodsOf({ hasPassword, wechat, apple }: Profile): LoginMethods {
  return { hasPassword: hasPassword === true, wechat: !!wechat, apple: !!apple };
}

export function unlinkWechat(profile: Profile): Promise<void> {
  return unlink(profile, 'wechat', t('settings.wechat'), disconnectWechat);
}

export function unlinkApple(profile: Profile): Promise<void> {
  return unlink(profile, 'apple', 'Apple', disconnectAppleAccount);
}

async function unlink(
  profile: Profile,
  method: 'wechat' | 'apple',
  service: string,
  disconnect: () => Promise<void>,
): Promise<void> {
  if (!canUnbindLoginMethod(loginMethodsOf(profile), method)) {
    return Modal.alert(t('settingsAccount.lastLoginTitle'), t('settingsAccount.lastLoginBody'));
  }
  if (await confirmDisconnect(service)) await changeProfile(disconnect);
}

export function confirmDisconnect(service: string): Promise<boolean> {
  return Modal.confirm(
    t('modals.disconnectService', { service }),
    t('modals.disconnectServiceConfirm', { service }),
    { confirmText: t('modals.disconnect'), destructive: true },
  );
}

export async function unlinkGithub(): Promise<void> {
  const isSure = await Modal.confirm(t('modals.disconnectGithub'), t('modals.disconnectGithubConfirm'), {
    confirmText: t('modals.disconnect'),
    destructive: true,
  });
  if (isSure) await changeProfile(disconnectGitHub);
}

/** Asks for two confirmations. The second stands where the first was, so that a double click would answer both. */
export async function endAccount(logout: Logout): Promise<void> {
  const title = t('settingsAccount.deleteAccount');
  const isSure =
    (await Modal.confirm(title, t('settingsAccount.deleteAccountConfirm'), {
      confirmText: title,
      destructive: true,
    })) &&
    (await Modal.confirm(
      t('settingsAccount.deleteAccountFinalTitle'),
      t('settingsAccount.deleteAccountFinalConfirm'),
      { confirmText: t('settingsAccount.deleteAccountFinalButton'), destructive: true, isUnasked: true },
    ));
  if (!isSure) return;
  await deleteAccount();
  await logout();
}
