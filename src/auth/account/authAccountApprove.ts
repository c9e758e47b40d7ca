import { decodeBase64, encodeBase64 } from '@/encryption/base64';
import { authedFetch } from '@/sync/api/authedFetch';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { PresentationFailure } from '@/text/presentationFailure';
import { QR_LOGIN_PREFIX } from './qrLogin';
import { postJson } from './tokenAnswer';

/** The approving device sends no data of its own: the server issues the other device's tokens. */
const EMPTY_RESPONSE = new Uint8Array(1);

/** Signs the device that shows this link into the account. */
export async function approveTerminalLink(token: string, link: string): Promise<void> {
  const key = link.slice(QR_LOGIN_PREFIX.length).trim();
  await authAccountApprove(token, decodeBase64(key, 'base64url'), EMPTY_RESPONSE);
}

/** Signs the device that registered this key into the account of the token. */
export async function authAccountApprove(
  token: string,
  key: Uint8Array,
  response: Uint8Array,
): Promise<void> {
  const url = `${requireServerUrl()}/v1/auth/account/response`;
  const approval = { publicKey: encodeBase64(key), response: encodeBase64(response) };
  const { ok, status } = await postJson(url, approval, {}, (url, request) =>
    authedFetch(url, { ...request, tokenOverride: token }),
  );
  // The request was approved before, perhaps by an earlier try whose answer was lost. It is no success, since another
  // account may have approved it.
  if (status === 409) throw new PresentationFailure('i18nWobba.requestHandled');
  if (!ok) throw new Error(`Account approval failed: HTTP ${status}`);
}
