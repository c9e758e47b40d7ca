/** Recognises calls that were refused or cancelled, by what agents write into their results. */

const OPENING = '<tool_use_error>';
const CLOSING = '</tool_use_error>';

export type ToolUseError = { isToolUseError: boolean; errorMessage: string | null };

export function parseToolUseError(value: unknown): ToolUseError {
  const [marked] = markedTexts(value, 1);
  return { isToolUseError: marked !== undefined, errorMessage: marked?.trim() ?? null };
}

export function hasToolUseError(value: unknown): boolean {
  return parseToolUseError(value).isToolUseError;
}

export function parseAllToolUseErrors(value: unknown): string[] {
  return markedTexts(value)
    .filter((text) => text !== '')
    .map((text) => text.trim());
}

const CANCEL_PHRASES = [
  'request interrupted',
  'user cancelled',
  'operation cancelled',
  'cancelled by user',
  'user aborted',
  'operation aborted',
  'interrupted by user',
  "the user doesn't want to proceed with this tool use. the tool use was rejected",
];

export function isCancelError(value: unknown): boolean {
  if (typeof value !== 'string') return false;
  if (hasToolUseError(value)) return true;
  const text = value.toLowerCase();
  return CANCEL_PHRASES.some((phrase) => text.includes(phrase));
}

function markedTexts(value: unknown, limit = Number.POSITIVE_INFINITY): string[] {
  const texts: string[] = [];
  if (typeof value !== 'string') return texts;
  for (let end = 0; texts.length < limit; end += CLOSING.length) {
    const start = value.indexOf(OPENING, end);
    end = start < 0 ? -1 : value.indexOf(CLOSING, start);
    if (end < 0) break;
    texts.push(value.slice(start + OPENING.length, end));
  }
  return texts;
}
