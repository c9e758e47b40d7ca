/** What agents and their tools have written, as short plain texts, and the words of a search in them. */
import { asJsonObject } from '@/utils/json';

const LINE_MARKER = /^\s{0,3}(?:#{1,6}\s+|>\s?|[-*+]\s+|\d+\.\s+)/;
const RULE_OR_TABLE_SEPARATOR = /^[-*_|:\s]{3,}$/;
const RESULT_FIELDS = ['summary', 'text', 'output', 'stdout', 'content', 'message', 'error'];

/** The first line of a markdown text that says something. */
export function plainLine(text: string | null | undefined, maxLength = 80): string {
  for (const line of linesOf(text ?? '')) {
    const plain = line
      .replace(LINE_MARKER, '')
      .replace(/\*\*|__|`+/g, '')
      .replace(/\[([^[\]]*)\]\([^()]*\)/g, '$1')
      .trim();
    if (plain && !RULE_OR_TABLE_SEPARATOR.test(plain)) return cutText(plain, maxLength);
  }
  return '';
}

export function cutText(text: string, maxLength: number): string {
  return text.length > maxLength ? `${text.slice(0, maxLength)}…` : text;
}

/** What a tool gave back, whatever its shape. */
export function resultText(result: unknown): string {
  if (typeof result === 'string') return result;
  if (Array.isArray(result)) {
    const parts = result.map((part) => (typeof part === 'string' ? part : asJsonObject(part).text));
    return parts.filter((part) => typeof part === 'string' && part).join('\n');
  }
  const fields = asJsonObject(result);
  const texts = RESULT_FIELDS.map((name) => fields[name]);
  return texts.find((text): text is string => typeof text === 'string' && text !== '') ?? '';
}

export function searchTerms(query: string): string[] {
  return [...new Set(query.toLowerCase().split(/\s+/).filter(Boolean))];
}

export type HighlightSegment = { at: number; text: string; hit: boolean };

/** Cuts a text into the places that match one of the terms and what lies between them. */
export function highlightSegments(text: string, terms: readonly string[]): HighlightSegment[] {
  const longestFirst = [...terms].sort((a, b) => b.length - a.length);
  // The one letter that grows in lower case would shift all places behind it.
  const lowered = text.replaceAll('İ', 'I').toLowerCase();
  const segments: HighlightSegment[] = [];
  let plainFrom = 0;
  const add = (from: number, to: number, hit: boolean) => {
    if (to > from) segments.push({ at: from, text: text.slice(from, to), hit });
  };
  for (let at = 0; at < text.length; ) {
    const term = longestFirst.find((candidate) => lowered.startsWith(candidate, at));
    if (!term) {
      at += 1;
      continue;
    }
    add(plainFrom, at, false);
    add(at, at + term.length, true);
    at += term.length;
    plainFrom = at;
  }
  add(plainFrom, text.length, false);
  return segments;
}

/** One by one: a tool's result may have megabytes, and mostly the first line is enough. */
function* linesOf(text: string): Generator<string> {
  for (let from = 0; from <= text.length; ) {
    const end = text.indexOf('\n', from);
    yield text.slice(from, end < 0 ? text.length : end);
    if (end < 0) return;
    from = end + 1;
  }
}
