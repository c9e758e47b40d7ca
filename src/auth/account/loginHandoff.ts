/** A signed-in computer hands a sign-in to a phone: it shows a code, the phone claims it, the computer approves. */
import { asJsonObject, textOf } from '@/utils/json';
import {
  createQrLoginRequest,
  type QrLoginPollResult,
  type QrLoginRequest,
  sendQrLoginRequest,
} from './qrLogin';
import { postJson, type SignInFetch } from './tokenAnswer';

export const HANDOFF_QR_PREFIX = 'norvo-login://handoff?c=';

/**
 * The code goes into the QR text unescaped, so the form admits nothing beyond ASCII letters and
 * digits, exactly 32 of them.
 */
const CODE_FORM = /^[A-Za-z0-9]{32}$/;
const DEVICE_NAME_MAX_LENGTH = 80;
const STATES = ['waiting', 'claimed', 'approved', 'expired'] as const;

export type HandoffStatus = { state: (typeof STATES)[number]; deviceName: string | null };

export type PhoneHandoffHandle = {
  request: QrLoginRequest;
  poll(machineId?: string): Promise<QrLoginPollResult>;
};

export class HandoffClaimError extends Error {
  override name = 'HandoffClaimError';

  /** The server's error code, such as "expired", "already_claimed" or "not_found". */
  constructor(readonly reason: string) {
    super(reason);
  }
}

export function buildHandoffQr(code: string): string {
  if (!CODE_FORM.test(code)) throw new Error('handoff: malformed code');
  return HANDOFF_QR_PREFIX + code;
}

/** The code in a scanned text. */
export function parseHandoffQr(scanned: string): string | null {
  const text = scanned.trim();
  const code = text.slice(HANDOFF_QR_PREFIX.length);
  return text.startsWith(HANDOFF_QR_PREFIX) && CODE_FORM.test(code) ? code : null;
}

/**
 * Null stands for every answer that tells nothing about the handoff: a status other than 200, or a
 * state that STATES doesn't list. An empty device name becomes null too.
 */
export function parseHandoffStatus(status: number, answer: unknown): HandoffStatus | null {
  const body = asJsonObject(answer);
  const state = STATES.find((known) => known === body.state);
  return status === 200 && state ? { state, deviceName: textOf(body.deviceName) || null } : null;
}

/** Registers a sign-in request and claims the code with it. */
export async function startPhoneHandoff({
  server,
  code,
  deviceName,
  machineId,
  randomBytes,
  fetch,
}: {
  server: string;
  code: string;
  deviceName: string;
  machineId?: string;
  randomBytes: (length: number) => Uint8Array;
  fetch: SignInFetch;
}): Promise<PhoneHandoffHandle> {
  const request = createQrLoginRequest(randomBytes);
  // Every call sends the same key and secret, so later polls ask about the request registered
  // here. A machine id given to a call replaces the one from the start.
  const poll = (id = machineId) => sendQrLoginRequest(server, request, id, fetch);
  const registered = await poll();
  // The claim names the request's public key, so a request that could not be registered ends the
  // start before the code is claimed.
  if (registered.state === 'error') throw new HandoffClaimError(registered.message);

  const { status, answer } = await postJson(
    `${server}/v1/auth/handoff/claim`,
    { code, publicKey: request.publicKey, deviceName: deviceName.slice(0, DEVICE_NAME_MAX_LENGTH) },
    {},
    fetch,
  );
  // The reason isn't always a server's code. A claim refused with status 500 and no error text
  // gives "http_500", while a registration refused in the same way gives "HTTP 500".
  if (status !== 200) throw new HandoffClaimError(textOf(answer.error) || `http_${status}`);
  return { request, poll };
}
