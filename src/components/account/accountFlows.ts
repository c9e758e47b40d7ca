/** The dialogs of the account page for changing sign-in methods and deleting the account. */
import type { AuthContextValue } from '@/auth/AuthContext';
import { TokenStorage } from '@/auth/tokenStorage';
import { Modal } from '@/modal';
import {
  canUnbindLoginMethod,
  deleteAccount,
  disconnectAppleAccount,
  disconnectGitHub,
  disconnectWechat,
  type LoginMethods,
  type SetPasswordResult,
  setAccountPassword,
} from '@/sync/api/apiServices';
import type { Profile } from '@/sync/settings/profile';
import { storage } from '@/sync/store/storage';
import { sync } from '@/sync/sync';
import { type TextKey, t } from '@/text';
import { errorText } from '@/utils/errorText';
import { refusalOf } from '@/utils/refusalOf';
import { isUnansweredChange } from '@/utils/rpcError';

type Logout = AuthContextValue['logout'];

const WRONG_PASSWORD = 'current_password_invalid';

const PASSWORD_REFUSALS: ReadonlyMap<string, TextKey> = new Map([
  ['email_taken', 'settingsAccount.errEmailTaken'],
  ['weak_password', 'settingsAccount.errWeakPassword'],
  [WRONG_PASSWORD, 'settingsAccount.errCurrentPassword'],
]);

/** Whether the outcome of the last change isn't known. The old password is then refused if the new one holds. */
let isPasswordUncertain = false;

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

  const result = await savePassword({ password, email, currentPassword });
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

type PasswordChange = Parameters<typeof setAccountPassword>[0];

async function savePassword(change: PasswordChange): Promise<SetPasswordResult> {
  const saving = setAccountPassword(change);
  const failure = await saving.then(refusalOf, (error: unknown) => error);
  const isOpen = isUnansweredChange(failure);
  const mayHold = isOpen || (isPasswordUncertain && errorText(failure) === WRONG_PASSWORD);
  const saved = mayHold ? await findSavedPassword(change).catch(() => null) : null;
  isPasswordUncertain = !saved && failure !== null && (isOpen || isPasswordUncertain);
  return saved ?? saving;
}

/** What the server would have answered, or null if the new password doesn't hold. */
async function findSavedPassword({
  password,
  email,
  currentPassword,
}: PasswordChange): Promise<SetPasswordResult | null> {
  if (currentPassword) {
    // Replacing a password by itself changes nothing, and needs that it holds. Signing in might end other sign-ins.
    const result = await setAccountPassword({ password, currentPassword: password });
    return result.ok ? result : null;
  }
  await sync.refreshProfile();
  const profile = storage.getState().profile;
  const pendingEmail = (!profile.email && email) || null;
  return profile.hasPassword ? { ok: true, email: profile.email ?? null, pendingEmail } : null;
}

/**
 * Changes something that the profile shows. It counts as done if the profile says so, whatever has failed: an answer may
 * have been lost, and another device may have made the change already.
 */
export async function changeProfile(
  change: () => Promise<unknown>,
  isDone: (profile: Profile) => boolean,
): Promise<void> {
  const changing = change();
  await changing.catch(() => {});
  await sync.refreshProfile();
  if (!isDone(storage.getState().profile)) await changing;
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
  if (await confirmDisconnect(service)) await changeProfile(disconnect, (current) => !current[method]);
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
  if (isSure) await changeProfile(disconnectGitHub, ({ github }) => !github);
}

/** Asks for two confirmations. */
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
      { confirmText: t('settingsAccount.deleteAccountFinalButton'), destructive: true },
    ));
  if (!isSure) return;
  try {
    await deleteAccount();
  } catch (error) {
    if (!isUnansweredChange(error)) throw error;
    // The server refuses all requests for an account that is gone, which ends the sign-in.
    await sync.refreshProfile();
    if (TokenStorage.peekCredentials()) throw error;
  }
  await logout();
}
