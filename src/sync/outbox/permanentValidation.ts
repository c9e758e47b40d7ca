/** Distinguishes a message that the machine will never accept from one that only did not get through. */

export const PERMANENT_VALIDATION_CODE = 'PERMANENT_VALIDATION';

/** On its way the text gathers prefixes such as "Error: ". */
const MARKED_REASON = /^(?:[A-Za-z][A-Za-z ]*:\s*)*PERMANENT_VALIDATION:(.*)$/s;

/** The machine's reason; null for any other failure. */
export function permanentValidationReason(error: unknown): string | null {
  if (typeof error === 'string') {
    const reason = MARKED_REASON.exec(error.trim())?.[1];
    return reason === undefined ? null : reason.trim() || PERMANENT_VALIDATION_CODE;
  }
  if (typeof error !== 'object' || error === null) return null;
  const texts = ['message' in error && error.message, 'error' in error && error.error];
  const text = texts.find((candidate) => typeof candidate === 'string')?.trim() ?? '';
  const hasCode = 'code' in error && error.code === PERMANENT_VALIDATION_CODE;
  return hasCode ? text || PERMANENT_VALIDATION_CODE : permanentValidationReason(text);
}
