/** Pairs the marks of emphasis (`*`, `_`, `~~`) that open a style with those that close it. */
import type { SpanStyle } from './markdownModel';

/** Adjacent marks of one kind. Marks that are not paired with another run's are shown as they were written. */
export type MarkRun = {
  mark: string;
  length: number;
  canOpen: boolean;
  canClose: boolean;
  left: number;
  /** The styles that end before this run's remaining marks, and those that begin after them. */
  ends?: SpanStyle[];
  begins?: SpanStyle[];
};

const STRIKE = '~';
const SPACE = /\s/;
const PUNCTUATION = /[\p{P}\p{S}]/u;
/** Chinese, Japanese and Korean with their punctuation: they are written without spaces around a marked word. */
const CJK = /[\u1100-\u11ff\u2e80-\u9fff\ua960-\ua97f\uac00-\ud7ff\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]/;

type Kind = 'space' | 'digit' | 'letter' | 'punctuation' | 'cjk';

const ASCII_KINDS = Array.from({ length: 128 }, (_, code) => kindOf(String.fromCharCode(code)));

/** The run that begins at `at`. Whether it opens or closes a style follows from the characters around it. */
export function markRunAt(text: string, at: number): MarkRun {
  const mark = text.charAt(at);
  let end = at + 1;
  while (text[end] === mark) end += 1;
  const before = at > 0 ? kindAt(text, isLowSurrogate(text, at - 1) ? at - 2 : at - 1) : 'space';
  const after = end < text.length ? kindAt(text, end) : 'space';
  const opens = touches(after, before);
  const closes = touches(before, after);
  const length = end - at;
  const run: MarkRun = { mark, length, left: length, canOpen: opens, canClose: closes };

  if (mark === '_') {
    run.canOpen &&= !closes || before === 'punctuation';
    run.canClose &&= !opens || after === 'punctuation';
  } else if (mark === STRIKE ? length !== 2 : before === 'digit' && after === 'digit') {
    // A single tilde means "about", or the home folder. An asterisk between numbers multiplies.
    run.canOpen = false;
    run.canClose = false;
  }
  return run;
}

/** Pairs opening runs with closing ones, from the inside outwards, and removes the paired marks from both. */
export function pairMarkRuns(runs: readonly MarkRun[], strong: SpanStyle): void {
  const openers: MarkRun[] = [];
  /** How many openers failed to match, for each kind of closing run. Trying them again would take quadratic time. */
  const triedByKind = new Map<string, number>();

  for (const run of runs) {
    while (run.canClose && run.left > 0) {
      const kind = `${run.mark}${run.canOpen}${run.length % 3}`;
      const tried = triedByKind.get(kind) ?? 0;
      let at = openers.length - 1;
      while (at >= tried && !pairsWith(openers[at], run)) at -= 1;
      const opener = at >= tried ? openers[at] : undefined;
      if (!opener) {
        triedByKind.set(kind, openers.length);
        break;
      }
      const taken = opener.left > 1 && run.left > 1 ? 2 : 1;
      const style = run.mark === STRIKE ? 'strikethrough' : taken === 2 ? strong : 'italic';
      opener.left -= taken;
      run.left -= taken;
      opener.begins ??= [];
      opener.begins.push(style);
      run.ends ??= [];
      run.ends.push(style);
      openers.length = opener.left > 0 ? at + 1 : at;
      for (const [other, count] of triedByKind) {
        if (count > openers.length) triedByKind.set(other, openers.length);
      }
    }
    if (run.canOpen && run.left > 0) openers.push(run);
  }
}

/** CommonMark's rule of three: it reads `**a*b**` as a bold text that contains an asterisk. */
function pairsWith(opener: MarkRun | undefined, closer: MarkRun): boolean {
  if (opener?.mark !== closer.mark) return false;
  if (!opener.canClose && !closer.canOpen) return true;
  return (opener.length + closer.length) % 3 !== 0 || (opener.length % 3 === 0 && closer.length % 3 === 0);
}

/** Whether a run can belong to the text on the `inner` side of it. */
function touches(inner: Kind, outer: Kind): boolean {
  return inner === 'punctuation' ? outer !== 'letter' && outer !== 'digit' : inner !== 'space';
}

function kindAt(text: string, at: number): Kind {
  return ASCII_KINDS[text.charCodeAt(at)] ?? kindOf(String.fromCodePoint(text.codePointAt(at) ?? 0));
}

function kindOf(character: string): Kind {
  if (SPACE.test(character)) return 'space';
  if (CJK.test(character)) return 'cjk';
  if (PUNCTUATION.test(character)) return 'punctuation';
  return /\d/.test(character) ? 'digit' : 'letter';
}

function isLowSurrogate(text: string, at: number): boolean {
  return (text.charCodeAt(at) & 0xfc00) === 0xdc00;
}
