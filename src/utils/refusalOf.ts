import { failureText } from './errorText';
import { refusalError } from './rpcError';

/**
 * The failure that an answer reports, or null. Many operations reject when the connection is lost, but resolve with
 * `success: false` (a few with `ok: false`) when the machine refuses.
 */
export function refusalOf(answer: unknown): Error | null {
  if (typeof answer !== 'object' || answer === null) return null;
  const { success, ok, error, message }: Partial<Record<'success' | 'ok' | 'error' | 'message', unknown>> =
    answer;
  if (success !== false && ok !== false) return null;
  return refusalError(failureText(error, failureText(message)));
}
