/** Asks before what an account has not sent yet is deleted from the device. */
import type { AuthContextValue } from '@/auth/AuthContext';
import { AbandonedSignIn } from '@/auth/account/presentationError';
import { settleUnsentWork, type UnsentWork } from '@/auth/account/unsentWork';
import { Modal } from '@/modal';
import { t } from '@/text';

type Logout = AuthContextValue['logout'];

/** Asks before the user is signed out, and names what would be lost by it. */
export async function confirmLogout(logout: Logout): Promise<void> {
  if (await ask(await settleUnsentWork())) await logout();
}

/** For a command that needs no confirmation: asks only if something would be lost. */
export async function logoutWithoutLoss(logout: Logout): Promise<void> {
  const unsent = await settleUnsentWork();
  if (!lossOf(unsent) || (await ask(unsent))) await logout();
}

/** For the sign-in of another account than the device's last one. */
export async function confirmReplacedAccount(): Promise<void> {
  const loss = lossOf(await settleUnsentWork());
  if (!loss) return;
  const message = `${loss}\n\n${t('settingsAccount.otherAccountHint')}`;
  const options = { confirmText: t('modals.switchAccount'), destructive: true };
  if (!(await Modal.confirm(t('modals.differentAccountTitle'), message, options)))
    throw new AbandonedSignIn();
}

function ask(unsent: UnsentWork): Promise<boolean> {
  const message = [lossOf(unsent), t('settingsAccount.logoutConfirm')].filter(Boolean).join('\n\n');
  const title = t('common.logout');
  return Modal.confirm(title, message, { confirmText: title, destructive: true });
}

/** Empty if nothing would be lost. */
function lossOf({ messages, todos }: UnsentWork): string {
  const unsent = [
    messages > 0 && t('settingsAccount.unsentMessages', { count: messages }),
    todos > 0 && t('settingsAccount.unsentTasks', { count: todos }),
  ].filter((label) => label !== false);
  return unsent.length > 0
    ? t('settingsAccount.unsentLost', { list: t('common.list', { labels: unsent }) })
    : '';
}
