/** The text of a failure: `errorText` for a log, `failureText` for an answer or a dialog. A screen says `failureWords`. */

/** Begins the message of a call that the daemon beside the app has refused with a plain text. */
export const LOCAL_FAILURE = 'Local RPC failed: ';

/** For a log line, and for recognising failures by their words. Never throws. */
export function errorText(error: unknown): string {
  if (isParseError(error)) return 'unreadable answer';
  if (error instanceof Error) return error.message;
  try {
    return String(error);
  } catch {
    // An object without a prototype has no text of its own.
    return Object.prototype.toString.call(error);
  }
}

/** The reason alone. In place of "undefined" or "[object Object]" it returns the fallback. */
export function failureText(failure: unknown, fallback = 'Unknown error'): string {
  // The desktop host rejects with plain strings.
  const hasWords = failure instanceof Error || typeof failure === 'string';
  const text = hasWords ? errorText(failure) : '';
  return (text.startsWith(LOCAL_FAILURE) ? text.slice(LOCAL_FAILURE.length) : text) || fallback;
}

/** Whatever was thrown, as an error that keeps its kind. */
export function asError(failure: unknown): Error {
  return failure instanceof Error ? failure : new Error(failureText(failure));
}

/** Its message quotes the input that could not be read, and that input can hold a token. */
export function isParseError(error: unknown): boolean {
  return error instanceof Error && error.name === 'SyntaxError';
}
