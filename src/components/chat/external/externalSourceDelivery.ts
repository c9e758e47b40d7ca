/** Events from outside (a mail box, a chat channel) reach an agent as tagged blocks in a user message. */
import { isJsonObject } from '@/utils/json';

export type ExternalSourceEvent = {
  source: string | null;
  payload: string;
  /** The payload's value, when that is a JSON object or list. */
  value: object | null;
  pretty: string;
  summary: string | null;
};

export type ExternalSourceDelivery = {
  /** The text outside the blocks: instructions for the agent. */
  preamble: string;
  events: ExternalSourceEvent[];
};

const OPENING = '<external-source-event ';
const CLOSING = '</external-source-event>';

export const SUMMARY_MAX_CHARS = 160;
const SEARCH_MAX_DEPTH = 3;
const SEARCH_MAX_ELEMENTS = 3;

const TEXT_KEYS = ['subject', 'title', 'text', 'content', 'body', 'message', 'msg', 'snippet', 'preview'];
const SENDER_KEYS = ['from', 'sender', 'senderNick', 'senderName', 'author', 'user', 'username'];
const NESTED_KEYS = ['content', 'text', 'name', 'address', 'email'];

/** Null for an ordinary text. */
export function parseExternalSourceDelivery(text: string): ExternalSourceDelivery | null {
  const events: ExternalSourceEvent[] = [];
  let preamble = '';
  let rest = text;
  for (;;) {
    const start = openingAt(rest);
    const tagEnd = start < 0 ? -1 : rest.indexOf('>', start);
    if (tagEnd < 0) break;
    const closing = rest.indexOf(CLOSING, tagEnd);
    const end = closing < 0 ? rest.length : closing;
    const source = /source="([^"]*)"/.exec(rest.slice(start, tagEnd))?.[1] ?? null;
    events.push(readEvent(source, rest.slice(tagEnd + 1, end).trim()));
    preamble += rest.slice(0, start);
    rest = rest.slice(end + CLOSING.length);
  }
  return events.length > 0 ? { preamble: (preamble + rest).trim(), events } : null;
}

/** Where the next event begins, or -1. The tag counts only at the start of a line. */
function openingAt(text: string): number {
  if (text.startsWith(OPENING)) return 0;
  const lineFeed = text.indexOf(`\n${OPENING}`);
  return lineFeed < 0 ? -1 : lineFeed + 1;
}

function readEvent(source: string | null, payload: string): ExternalSourceEvent {
  try {
    const value: unknown = JSON.parse(payload);
    if (typeof value === 'object' && value !== null) {
      const summary = [search(value, SENDER_KEYS), search(value, TEXT_KEYS)].filter(Boolean).join(': ');
      return { source, payload, value, pretty: JSON.stringify(value, null, 2), summary: summary || null };
    }
  } catch {
    // The payload is prose, or nested too deeply to be formatted: it is shown as it was received.
  }
  return { source, payload, value: null, pretty: payload, summary: firstLine(payload) };
}

function search(value: unknown, keys: readonly string[], depth = 0): string | null {
  if (depth > SEARCH_MAX_DEPTH || typeof value !== 'object' || value === null) return null;
  for (const named of isJsonObject(value) ? keys.map((key) => value[key]) : []) {
    const found =
      typeof named === 'string'
        ? firstLine(named)
        : isJsonObject(named) && search(named, NESTED_KEYS, depth + 1);
    if (found) return found;
  }
  for (const member of Object.values(value)) {
    for (const inner of Array.isArray(member) ? member.slice(0, SEARCH_MAX_ELEMENTS) : [member]) {
      const found = search(inner, keys, depth + 1);
      if (found) return found;
    }
  }
  return null;
}

function firstLine(text: string): string | null {
  const line = text.trim().split('\n', 1)[0]?.trim();
  if (!line) return null;
  return line.length > SUMMARY_MAX_CHARS ? `${line.slice(0, SUMMARY_MAX_CHARS - 3)}…` : line;
}
