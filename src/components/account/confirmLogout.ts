import type { AuthContextValue } from '@/auth/AuthContext';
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
  if (unsent.messages + unsent.todos === 0 || (await ask(unsent))) await logout();
}

function ask({ messages, todos }: UnsentWork): Promise<boolean> {
  const unsent = [
    messages > 0 && t('settingsAccount.unsentMessages', { count: messages }),
    todos > 0 && t('settingsAccount.unsentTasks', { count: todos }),
  ].filter((label) => label !== false);
  const list = t('common.list', { labels: unsent });
  const question = t('settingsAccount.logoutConfirm');
  const message =
    unsent.length > 0 ? `${t('settingsAccount.unsentLost', { list })}\n\n${question}` : question;
  const title = t('common.logout');
  return Modal.confirm(title, message, { confirmText: title, destructive: true });
}
