/** The text of a failure: `errorText` for a log, `failureText` for an answer or a dialog. A screen says `failureWords`. */

/** For a log line, and for telling failures apart by their words. Never throws. */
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

/** In the words that it came with. Never "undefined" or "[object Object]": the fallback stands in. */
export function failureText(failure: unknown, fallback = 'Unknown error'): string {
  // The desktop host rejects with plain strings.
  const hasWords = failure instanceof Error || typeof failure === 'string';
  return (hasWords && errorText(failure)) || fallback;
}

/** Its message quotes the input that could not be read, and that input can hold a token. */
export function isParseError(error: unknown): boolean {
  return error instanceof Error && error.name === 'SyntaxError';
}
