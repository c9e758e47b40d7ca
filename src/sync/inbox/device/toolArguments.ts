/** How the phone's tools read what an agent passes to them. Numbers that come as texts don't count. */

const MAX_TEXT_CHARS = 500;
const DEFAULT_LIST_SIZE = 50;
const MAX_LIST_SIZE = 200;

/** `Date.parse` reads much else, and each engine something different. */
const ISO_TIME = /^\d{4}-\d\d-\d\d(T\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d:\d\d)?)?$/;

export type ToolArguments = Readonly<Record<string, unknown>>;

/** Null when there is none. */
export function textArgument(value: unknown, maxChars = MAX_TEXT_CHARS): string | null {
  return (typeof value === 'string' && value.trim().slice(0, maxChars)) || null;
}

export function requiredText(value: unknown, maxChars: number, refusal: string): string {
  const text = textArgument(value, maxChars);
  if (text === null) throw new Error(refusal);
  return text;
}

export function listSize(limit: unknown): number {
  if (typeof limit !== 'number' || !Number.isFinite(limit)) return DEFAULT_LIST_SIZE;
  return Math.min(Math.max(Math.floor(limit), 1), MAX_LIST_SIZE);
}

export function timeArgument(args: ToolArguments, field: string): Date {
  const value = args[field];
  if (typeof value !== 'string') throw new Error(`${field} must be an ISO 8601 string`);
  const time = new Date(ISO_TIME.test(value.trim()) ? value.trim() : Number.NaN);
  if (Number.isNaN(time.getTime())) throw new Error(`${field} is not a valid date: ${value}`);
  return time;
}

export function rangeArguments(args: ToolArguments): { start: Date; end: Date } {
  return inOrder(timeArgument(args, 'start'), timeArgument(args, 'end'));
}

export function inOrder(start: Date, end: Date): { start: Date; end: Date } {
  if (end < start) throw new Error('end is before start');
  return { start, end };
}

/** Null for a time that is missing or can't be read. */
export function isoTime(value: string | number | Date | null | undefined): string | null {
  const time = new Date(value ?? Number.NaN);
  return Number.isNaN(time.getTime()) ? null : time.toISOString();
}
