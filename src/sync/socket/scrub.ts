/** Removes secrets and long texts from what the flight recorder keeps. */
import { isJsonObject } from '@/utils/json';
import { ACTION_ID_META_KEY } from './actionIds';
import { estimateJsonPayloadBytes, utf8Length } from './payloadBytes';

const MAX_DEPTH = 4;
const MAX_TEXT_LENGTH = 256;
const MAX_ITEMS = 16;
const MAX_ENTRIES = 24;

const SECRETS: readonly (readonly [pattern: RegExp, replacement: string])[] = [
  // A block without its end was cut off in the middle: all the rest belongs to it.
  [/-----BEGIN[A-Z0-9 _-]*?-----[\s\S]*?(?:-----END[A-Z0-9 _-]*?-----|$)/g, '[REDACTED:PEM]'],
  [/secret:\/\/[^\s"'`,;)\]}]*/gi, '[REDACTED:SECRET_REF]'],
  [/\bBearer\s+[\w.~+/=-]{8,}/gi, 'Bearer [REDACTED:BEARER]'],
  [/\beyJ[\w-]{8,}\.eyJ[\w-]{8,}\.[\w-]{8,}/g, '[REDACTED:JWT]'],
  [/\b[srp]k-[\w-]{12,}/g, '[REDACTED:API_KEY]'],
  [/\b(?:Set-)?Cookie[ \t]*:.*/gi, 'Cookie: [REDACTED:COOKIE]'],
];

const SECRET_FIELD = /pass|secret|token|api[_-]?key|private[_-]?key|auth|cookie|session[_-]?key|credential/i;
/** The last three are settings of programs, which may contain keys under any name. */
const BODY_FIELD =
  /^(?:text|content|message|body|prompt|system[_-]?prompt|raw[_-]?content|file[_-]?content|html|markdown|transcript|input[_-]?text|output[_-]?text|diff|patch|env|headers|args)$/i;

export function scrubClientString(text: string): string {
  return SECRETS.reduce((scrubbed, [pattern, replacement]) => scrubbed.replace(pattern, replacement), text);
}

/** A small digest of a call's parameters: the names of the fields decide what is blanked. */
export function scrubClientMetadata(value: unknown, depth = 0): unknown {
  if (depth > MAX_DEPTH) return '[TRUNCATED:DEPTH]';
  if (value === null || value === undefined) return value;
  if (typeof value === 'boolean' || typeof value === 'number') return value;
  if (typeof value === 'string') {
    // Truncated before it is scrubbed, since scrubbing a picture of megabytes would delay the call.
    const isLong = value.length > MAX_TEXT_LENGTH;
    return scrubClientString(isLong ? `${value.slice(0, MAX_TEXT_LENGTH)}...[TRUNCATED]` : value);
  }
  if (Array.isArray(value)) {
    const items = value.slice(0, MAX_ITEMS).map((item) => scrubClientMetadata(item, depth + 1));
    const omitted = value.length - items.length;
    return omitted > 0 ? [...items, `[OMITTED_ITEMS:${omitted}]`] : items;
  }
  if (!isJsonObject(value)) return String(value);
  return Object.fromEntries(
    Object.entries(value)
      .slice(0, MAX_ENTRIES)
      .filter(([key]) => key !== ACTION_ID_META_KEY)
      .map(([key, field]) => [key, scrubField(key, field, depth)]),
  );
}

function scrubField(key: string, field: unknown, depth: number): unknown {
  if (SECRET_FIELD.test(key)) return '[REDACTED:FIELD]';
  if (!BODY_FIELD.test(key)) return scrubClientMetadata(field, depth + 1);
  const bytes = typeof field === 'string' ? utf8Length(field) : estimateJsonPayloadBytes(field);
  return `[BODY_OMITTED:bytes=${bytes}]`;
}
