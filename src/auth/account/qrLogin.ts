/**
 * A sign-in request for another device to approve: any signed-in device may approve its key, but only its secret fetches the
 * tokens.
 */
import type { AuthTokens } from '@/auth/credentials';
import { encodeBase64 } from '@/encryption/base64';
import { asJsonObject, textOf } from '@/utils/json';
import { postJson, type SignInFetch, tokenBundle } from './tokenAnswer';

export const QR_LOGIN_PREFIX = 'pellu://terminal?';
export const QR_LOGIN_POLL_INTERVAL_MS = 2000;
export const QR_LOGIN_LIFETIME_MS = 540_000;

const KEY_BYTES = 32;

export type QrLoginRequest = {
  /** Identifies the request. A plain random value, in spite of its name on the wire. */
  publicKey: string;
  pollSecret: string;
  /** What the QR code carries: the key, never the secret. */
  qrData: string;
};

export type QrLoginPollResult =
  | { state: 'requested' }
  | { state: 'expired' }
  | { state: 'authorized'; session: AuthTokens }
  | { state: 'error'; message: string };

export function createQrLoginRequest(randomBytes: (length: number) => Uint8Array): QrLoginRequest {
  const key = randomBytes(KEY_BYTES);
  if (key.length !== KEY_BYTES) throw new Error('qr login: request key must be 32 bytes');
  return {
    publicKey: encodeBase64(key),
    pollSecret: encodeBase64(randomBytes(KEY_BYTES), 'base64url'),
    qrData: QR_LOGIN_PREFIX + encodeBase64(key, 'base64url'),
  };
}

/** The first call registers the request; every later one polls its state. */
export async function sendQrLoginRequest(
  server: string,
  { publicKey, pollSecret }: QrLoginRequest,
  machineId: string | undefined,
  fetch?: SignInFetch,
): Promise<QrLoginPollResult> {
  const url = `${server}/v1/auth/account/request`;
  const { status, answer } = await postJson(url, { publicKey, pollSecret, machineId }, {}, fetch);
  return parseQrLoginPoll(status, answer);
}

export function parseQrLoginPoll(status: number, answer: unknown): QrLoginPollResult {
  const body = asJsonObject(answer);
  if (status !== 200) return { state: 'error', message: textOf(body.error) || `HTTP ${status}` };
  if (body.state === 'expired') return { state: 'expired' };
  if (body.state !== 'authorized') return { state: 'requested' };

  const session = tokenBundle({
    ...body,
    expiresIn: onlyNumber(body.expiresIn),
    refreshExpiresIn: onlyNumber(body.refreshExpiresIn),
  });
  return session
    ? { state: 'authorized', session }
    : { state: 'error', message: 'no accessToken in authorized answer' };
}

function onlyNumber(value: unknown): number | undefined {
  return typeof value === 'number' ? value : undefined;
}
