/** Approves a link by which a computer or terminal requests access to the account. */
import { useAuth } from '@/auth/AuthContext';
import { approveTerminalLink } from '@/auth/account/authAccountApprove';
import { QR_LOGIN_PREFIX } from '@/auth/account/qrLogin';
import { Modal } from '@/modal';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';

export function useConnectTerminal() {
  const token = useAuth().credentials?.accessToken;
  return {
    /** Never rejects. If the link was not approved, an alert says why. */
    processAuthUrl: (url: string): Promise<boolean> =>
      approveLink(url, token).then(
        () => true,
        (failure) => {
          Modal.alert(t('common.error'), failureText(failure));
          return false;
        },
      ),
  };
}

async function approveLink(url: string, token: string | undefined): Promise<void> {
  if (url && !url.startsWith(QR_LOGIN_PREFIX)) throw new Error(t('modals.invalidAuthUrl'));
  if (!token) throw new Error(t('terminal.webBrowserRequiredDescription'));
  if (!url.slice(QR_LOGIN_PREFIX.length).trim()) {
    throw new Error(t('terminal.invalidConnectionLinkDescription'));
  }
  await approveTerminalLink(token, url);
}
