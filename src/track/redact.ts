/** Keeps secrets, receipts and addresses out of telemetry: a text that seems to hold one is replaced as a whole. */
import { errorText, isParseError } from '@/utils/errorText';

const SENSITIVE_TEXT =
  /jws|signedtransaction|receipt|token|authorization|bearer|password|secret|@[a-z0-9-]+\.[a-z]{2,}/i;

const FAILURE_FIELDS = ['code', 'status', 'message', 'debugMessage', 'responseCode'] as const;

export const FAILURE_TEXT_MAX_LENGTH = 500;

export function clipText(text: string, maxLength: number): string {
  return text.length > maxLength ? `${text.slice(0, maxLength - 1)}…` : text;
}

export function redactText(text: string, maxLength: number): string {
  return SENSITIVE_TEXT.test(text) ? '[redacted]' : clipText(text, maxLength);
}

export function describeError(failure: unknown): string {
  return redactText(fieldsText(failure), FAILURE_TEXT_MAX_LENGTH);
}

function fieldsText(failure: unknown): string {
  if (failure === null || failure === undefined) return 'unknown';
  try {
    if (typeof failure !== 'object') return String(failure);
    if (isParseError(failure)) return `message=${errorText(failure)}`;
    const fields = new Map(FAILURE_FIELDS.map((field) => [field, Reflect.get(failure, field)]));
    const present = [...fields].filter(([, value]) => value !== null && value !== undefined);
    return present.map(([field, value]) => `${field}=${value}`).join(' ') || String(failure);
  } catch {
    // An object without a text form, or with a getter that fails, must not hide the failure it stands for.
    return 'unknown';
  }
}
