/** Finds the links within a line, and their URLs. Every search is bounded, since these texts come from outside. */

export type LinkTarget = { url: string; end: number };

/** A link without brackets: where it is, and what is shown of it. */
export type Link = LinkTarget & { start: number; text: string };

/** The URLs of a document's link reference definitions, by `referenceName`. */
export type LinkReferences = ReadonlyMap<string, string>;

/** Parentheses nested more deeply than this don't belong to a URL. */
const MAX_PARENTHESES = 32;
const ESCAPE = /\\([!-/:-@[-`{-~])/g;
const TITLE = /[ \t\n]+(?:"(?:[^"\\]|\\.){0,1000}"|'(?:[^'\\]|\\.){0,1000}'|\((?:[^()\\]|\\.){0,1000}\))/y;
const BLANKS = /[ \t\n]*/y;
const BRACKETED = /<([^<>\n]*)>/y;
/** Agents don't escape the spaces in paths. Other URLs can't have any. */
const PATH_WITH_SPACES = /((?:\/|~\/|[A-Za-z]:[\\/])[^()<>\n]{1,1000})\)/y;

const REFERENCE = /\[([^[\]]{0,999})\]/y;
const REFERENCE_MAX_CHARS = 999;

const AUTOLINK =
  /<(?:([a-z][a-z\d+.-]{1,31}:[^\s<>]*)|([\w.!#$%&'*+/=?^`{|}~-]+@[a-z\d-]+(?:\.[a-z\d-]+)+))>/iy;
/** A URL without spaces around it ends at the first Chinese character or quotation mark. */
const WEB_ADDRESS =
  /(?:https?:\/\/|www\.)[a-z\d][^\s<>"`*|\\^{}[\]\u2018-\u201f\u2e80-\u9fff\uac00-\ud7ff\uf900-\ufaff\uff00-\uffef]*/iy;
const TRAILING_PUNCTUATION = /[?!.,:;_~'&]$/;
const MAIL_NAME = /[a-z\d][\w.+-]{0,63}$/i;
const MAIL_NAME_MAX_CHARS = 64;
const MAIL_HOST = /@[a-z\d-]+(?:\.[a-z\d-]+)*\.[a-z]{2,24}(?![\w/-]|[:.]\w)/iy;

/** A sticky pattern has to match right at `at`; a global one finds the next match from there on. */
export function matchAt(pattern: RegExp, text: string, at: number): RegExpExecArray | null {
  pattern.lastIndex = at;
  return pattern.exec(text);
}

/** Reads the URL in the parentheses after a link's text, which open at `at`. */
export function linkTargetAt(text: string, at: number): LinkTarget | null {
  if (text[at] !== '(') return null;
  const start = skipBlanks(text, at + 1);
  const bracketed = matchAt(BRACKETED, text, start);
  const end = bracketed ? start + bracketed[0].length : endOfAddress(text, start);
  const title = matchAt(TITLE, text, end)?.[0] ?? '';
  const closing = skipBlanks(text, end + title.length);
  if (text[closing] === ')') {
    return { url: unescaped(bracketed?.[1] ?? text.slice(start, end)), end: closing + 1 };
  }
  const path = matchAt(PATH_WITH_SPACES, text, start);
  return path && { url: (path[1] ?? '').trim(), end: start + path[0].length };
}

/** Finds the URL of a reference link: `[text][name]`, or only `[name]`. */
export function referenceAt(
  references: LinkReferences,
  text: string,
  start: number,
  end: number,
): LinkTarget | null {
  const own = end - start <= REFERENCE_MAX_CHARS ? text.slice(start, end) : '';
  const reference = matchAt(REFERENCE, text, end + 1);
  const url = references.get(referenceName(reference?.[1] || own));
  if (url !== undefined) return { url, end: end + 1 + (reference?.[0].length ?? 0) };
  return null;
}

export function referenceName(name: string): string {
  return name.trim().replace(/\s+/g, ' ').toLowerCase();
}

/** A URL or mail address in angle brackets. */
export function autolinkAt(text: string, start: number): Link | null {
  const [whole, url, mail] = matchAt(AUTOLINK, text, start) ?? [];
  if (!whole) return null;
  const end = start + whole.length;
  return { start, end, text: url ?? mail ?? '', url: url ?? `mailto:${mail}` };
}

/** A URL written in the text without any marks. */
export function webAddressAt(text: string, start: number): Link | null {
  if (/[A-Za-z\d]/.test(text.charAt(start - 1))) return null;
  const found = matchAt(WEB_ADDRESS, text, start)?.[0];
  if (!found) return null;
  const address = withoutSentenceEnd(found);
  const url = /^www/i.test(address) ? `https://${address}` : address;
  return { start, end: start + address.length, text: address, url };
}

/** The mail address around the @ at `at`. Its name begins no earlier than `from`. */
export function mailAddressAt(text: string, from: number, at: number): Link | null {
  const host = matchAt(MAIL_HOST, text, at)?.[0];
  const name = host && MAIL_NAME.exec(text.slice(Math.max(from, at - MAIL_NAME_MAX_CHARS), at))?.[0];
  if (!name) return null;
  const address = name + host;
  return { start: at - name.length, end: at + host.length, text: address, url: `mailto:${address}` };
}

function unescaped(text: string): string {
  return text.replace(ESCAPE, '$1');
}

/** A closing parenthesis belongs to a URL only if it was opened there. */
function endOfAddress(text: string, start: number): number {
  let open = 0;
  for (let at = start; at < text.length; at += 1) {
    const character = text.charAt(at);
    if (character <= ' ') return at;
    if (character === '\\') at += 1;
    else if (character === '(') {
      open += 1;
      if (open > MAX_PARENTHESES) return at;
    } else if (character === ')') {
      if (open === 0) return at;
      open -= 1;
    }
  }
  return text.length;
}

function withoutSentenceEnd(address: string): string {
  let unpaired = 0;
  for (const character of address) {
    if (character === '(') unpaired -= 1;
    else if (character === ')') unpaired += 1;
  }
  let end = address.length;
  for (; end > 0; end -= 1) {
    const last = address.charAt(end - 1);
    if (last === ')' && unpaired > 0) unpaired -= 1;
    else if (!TRAILING_PUNCTUATION.test(last)) break;
  }
  return address.slice(0, end);
}

function skipBlanks(text: string, at: number): number {
  return at + (matchAt(BLANKS, text, at)?.[0].length ?? 0);
}
