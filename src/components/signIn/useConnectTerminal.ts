/** Approves the link with which a computer or terminal asks to be let into the account. */
import { useAuth } from '@/auth/AuthContext';
import { authAccountApprove } from '@/auth/account/authAccountApprove';
import { QR_LOGIN_PREFIX } from '@/auth/account/qrLogin';
import { decodeBase64 } from '@/encryption/base64';
import { Modal } from '@/modal';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';

/** The approving device hands over nothing of its own; the server issues the other's tokens. */
const EMPTY_RESPONSE = new Uint8Array(1);

export function useConnectTerminal() {
  const token = useAuth().credentials?.accessToken;
  return {
    /** Never fails: an alert says why the link was not approved. */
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
  const key = url.slice(QR_LOGIN_PREFIX.length).trim();
  if (!key) throw new Error(t('terminal.invalidConnectionLinkDescription'));
  await authAccountApprove(token, decodeBase64(key, 'base64url'), EMPTY_RESPONSE);
}
