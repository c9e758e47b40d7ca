import { encodeBase64 } from '@/encryption/base64';
import { authedFetch } from '@/sync/api/authedFetch';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { postJson } from './tokenAnswer';

/** Lets the device that asks with this key into the account that the token belongs to. */
export async function authAccountApprove(
  token: string,
  key: Uint8Array,
  response: Uint8Array,
): Promise<void> {
  const { ok, status } = await postJson(
    `${requireServerUrl()}/v1/auth/account/response`,
    { publicKey: encodeBase64(key), response: encodeBase64(response) },
    {},
    (url, request) => authedFetch(url, { ...request, tokenOverride: token }),
  );
  if (!ok) throw new Error(`Account approval failed: HTTP ${status}`);
}
