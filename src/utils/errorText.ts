/** What a failure says of itself, fit for a log line. */
export function errorText(error: unknown): string {
  // The engine quotes the text that it could not parse, and that text can hold a token.
  if (error instanceof SyntaxError) return 'unreadable answer';
  return error instanceof Error ? error.message : String(error);
}
