/** Exchanges a code of the WeChat app at the server: for tokens, or for a link to the signed-in account. */
import type { AuthTokens } from '@/auth/credentials';
import { authedFetch } from '@/sync/api/authedFetch';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { textOf } from '@/utils/json';
import { getLocalMachineIdForAuth } from './authBrowser';
import { getOrCreateDeviceAuthPublicKey } from './deviceAuthKey';
import { LocalizedAuthError } from './presentationError';
import { noteServer } from './serverBoundSignIn';
import { postJson, refusalOf, tokenBundle } from './tokenAnswer';
import { WechatAuthError, wechatSdk } from './wechatSdk';

const FAILURE_KEYS = {
  denied: 'denied',
  noCode: 'wechatNoCode',
  timeout: 'callbackTimeout',
  unavailable: 'wechatUnavailable',
  sendFailed: 'wechatUnavailable',
} as const;

/** Null when the user cancelled. */
export async function signInWithWechat(): Promise<AuthTokens | null> {
  // Read before the user leaves for WeChat: the code must go to the server for which it was requested.
  const url = `${requireServerUrl()}/v1/auth/wechat`;
  const code = await requestCode();
  if (code === null) return null;

  const [publicKey, machineId] = await Promise.all([
    getOrCreateDeviceAuthPublicKey(),
    getLocalMachineIdForAuth(),
  ]);
  const { ok, status, answer } = await postJson(url, buildWechatLoginBody(code, publicKey, machineId));
  const tokens = ok ? tokenBundle(answer) : null;
  if (tokens) return tokens;
  throw refusalOf(textOf(answer.error), 'wechatLoginOperation', status);
}

/** Resolves to the linked nickname, or null when the user cancelled. */
export async function connectWechatWithSdk(): Promise<string | null> {
  const url = `${requireServerUrl()}/v1/connect/wechat/code`;
  const serverChanged = noteServer();
  const code = await requestCode();
  // The request would carry the token of the server that is chosen now.
  if (code === null || serverChanged()) return null;
  const { ok, status, answer } = await postJson(url, { code, platform: 'mobile' }, {}, authedFetch);
  if (ok && answer.success === true) return textOf(answer.nickname);
  throw new Error(textOf(answer.error) || `Failed to connect WeChat: ${status}`);
}

export function buildWechatLoginBody(code: string, publicKey: string, machineId: string | undefined) {
  return { code, publicKey, platform: 'mobile', machineId };
}

export function toLocalizedWechatError(error: unknown): unknown {
  return error instanceof WechatAuthError ? new LocalizedAuthError(FAILURE_KEYS[error.reason]) : error;
}

function requestCode(): Promise<string | null> {
  return wechatSdk.requestAuthCode().catch((error: unknown) => {
    throw toLocalizedWechatError(error);
  });
}
