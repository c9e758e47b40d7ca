/** Reads e-mail addresses as people type them, and the reasons for which a sign-in is refused. */
import { asJsonObject, textOf } from '@/utils/json';
import type { AuthOperation } from './presentationError';
import { refusalOf } from './tokenAnswer';

export type EmailVerdict =
  { ok: true; email: string } | { ok: false; error: { key: 'i18nAuth.invalidEmail' } };

const FULL_WIDTH_OFFSET = 65_248;
const LABEL = '[a-z0-9](?:[a-z0-9-]*[a-z0-9])?';
const ADDRESS = new RegExp(`^[a-z0-9.!#$%&'*+/=?^_\`{|}~-]+@${LABEL}(?:\\.${LABEL})+$`, 'i');

/** The names of HTTP statuses, which explain nothing to the user. */
const GENERIC_ERROR = /^(error|bad request|unauthorized|forbidden|not found|internal server error)$/i;

/** Keyboards for Chinese and Japanese type full-width letters, and a full stop of their own. */
export function normalizeEmailInput(text: string): string {
  return text
    .replace(/[\uFF01-\uFF5E]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - FULL_WIDTH_OFFSET))
    .replace(/\u3002/g, '.')
    .replace(/\s+/g, ' ')
    .trim();
}

export function checkEmailInput(text: string): EmailVerdict {
  const email = normalizeEmailInput(text);
  return ADDRESS.test(email) ? { ok: true, email } : { ok: false, error: { key: 'i18nAuth.invalidEmail' } };
}

export function authFailureFromResponse(answer: unknown, status: number, operation: AuthOperation): Error {
  const body = asJsonObject(answer);
  const error = textOf(body.error).trim();
  const said = (GENERIC_ERROR.test(error) ? '' : error) || textOf(body.message).trim();
  return refusalOf(said, operation, status);
}
