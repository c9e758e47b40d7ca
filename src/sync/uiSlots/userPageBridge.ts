/** How a page of the user's own talks to the app. The page is untrusted: it can ask for two things, and gets an answer. */
import { bytesToHex } from '@/encryption/hex';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { asText, isJsonObject } from '@/utils/json';

const NONCE_BYTES = 16;
const SESSION_ID = /^[A-Za-z0-9_.:-]{1,128}$/;

/** What a page may learn about the place where it was opened. */
export type UserPageContext = {
  slug: string;
  entryId: string;
  slot: string;
  sessionId?: string;
  /** The message whose action opened it. */
  message?: { id: string; text: string };
};

export type UserPageCall = { id: string; method: unknown; params: unknown };

export type UserPageReply = { success: true; data: unknown } | { success: false; error: string };

/** Marks the calls of one shown page, in 32 hexadecimal digits. */
export function makeBridgeNonce(): string {
  return bytesToHex(secureRandomBytes(NONCE_BYTES));
}

/** Null for everything but a call with the page's mark. */
export function acceptBridgeMessage(message: unknown, nonce: string): UserPageCall | null {
  if (!isJsonObject(message) || message.__norvo !== true || message.nonce !== nonce) return null;
  const { id, method, params } = message;
  return typeof id === 'string' && id ? { id, method, params } : null;
}

/** What the page gets, and the conversation that the app then opens. */
export function resolveUserPageCall(
  { method, params }: Omit<UserPageCall, 'id'>,
  { slug, entryId, slot, message = undefined, sessionId = undefined }: UserPageContext,
): { reply: UserPageReply; openSession?: string } {
  switch (method) {
    case 'platform.entry.context': {
      const data = { slug, entryId, slot, message: message ?? null, sessionId: sessionId ?? null };
      return { reply: { success: true, data } };
    }
    case 'platform.session.open': {
      const requested =
        isJsonObject(params) && typeof params.session_id === 'string' ? params.session_id : '';
      const openSession = pageSessionId(requested);
      if (!openSession) return { reply: { success: false, error: 'invalid session_id' } };
      return { reply: { success: true, data: { opened: true } }, openSession };
    }
    default:
      return { reply: { success: false, error: `method not allowed: ${asText(method)}` } };
  }
}

/** The conversation that a page names, or null when that can't be one. */
export function pageSessionId(named: unknown): string | null {
  const id = asText(named ?? '').trim();
  return SESSION_ID.test(id) ? id : null;
}
