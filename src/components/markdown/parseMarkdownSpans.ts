/** Parses the text of a paragraph, an item or a cell into spans. */
import { type MarkRun, markRunAt, pairMarkRuns } from './emphasis';
import {
  autolinkAt,
  type Link,
  type LinkReferences,
  linkTargetAt,
  mailAddressAt,
  matchAt,
  referenceAt,
  webAddressAt,
} from './inlineLinks';
import type { MarkdownSpan, SpanStyle } from './markdownModel';

/** A header cell is semibold as a whole. */
export function parseMarkdownSpans(text: string, headerCell = false): MarkdownSpan[] {
  return new SpanReader(text, headerCell ? 'semibold' : 'bold').read();
}

/**
 * Strong marks always give `bold` here. The references let `[a][b]` and `[a]` become links;
 * without them, both stay text.
 */
export function parseSpansWith(text: string, references?: LinkReferences): MarkdownSpan[] {
  return new SpanReader(text, 'bold', references).read();
}

/** A part of the text. `run`, `linkStart` and `linkEnd` change how the text after them looks. */
type Piece = {
  text: string;
  isCode?: boolean;
  math?: MarkdownSpan['math'];
  url?: string;
  /**
   * The piece of a run has an empty text. What it shows is the marks left over after pairing.
   */
  run?: MarkRun;
  /**
   * Set only once the closing bracket has turned out to end a link. Until then the piece is a
   * visible bracket.
   */
  linkStart?: string;
  linkEnd?: boolean;
};

/**
 * `runsBefore` is the number of unpaired runs when the bracket opened, so the runs with that index
 * or a higher one lie inside it.
 */
type OpenBracket = { piece: Piece; textStart: number; runsBefore: number; isImage: boolean };

const SPECIAL = /[\\`$*_~![\]<&@]|https?:\/\/|www\./gi;
const ESCAPABLE = /[!-/:-@[-`{-~\n]/;
const WORD = /[A-Za-z\d]/;
const LINE_BREAK = /<br\s{0,9}\/?>/iy;
const ENTITY = /&(?:#(\d{1,7})|#x([\da-f]{1,6})|(amp|lt|gt|quot|apos|nbsp));/iy;
const ENTITIES = new Map([
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['quot', '"'],
  ['apos', "'"],
  ['nbsp', '\u00a0'],
]);
const TEX_MARKS = /[\\^_={}]/;
/**
 * A space followed by two letters suggests prose: `1 or 2` matches, `x + y` doesn't.
 */
const SECOND_WORD = /\s[A-Za-z]{2}/;

/**
 * Reads the text once, from mark to mark. Texts come from outside, and half a megabyte of one mark must not block the
 * page: the result of each search ahead is kept, so that no part is searched twice for the same mark.
 */
class SpanReader {
  private readonly pieces: Piece[] = [];
  private readonly runs: MarkRun[] = [];
  private readonly brackets: OpenBracket[] = [];
  /** Links can't be nested: this many of the open brackets can't begin a link any more. */
  private bracketsInLink = 0;
  /** Where the text begins that is not in a piece yet. */
  private from = 0;
  /**
   * The last position found for each closing mark, or infinity if no more of them follow.
   */
  private readonly found = new Map<string, number>();
  private codeMarks: ReturnType<typeof findCodeMarks> | undefined;

  constructor(
    private readonly text: string,
    private readonly strong: SpanStyle,
    private readonly references?: LinkReferences,
  ) {}

  read(): MarkdownSpan[] {
    let at = 0;
    for (let mark = matchAt(SPECIAL, this.text, at); mark; mark = matchAt(SPECIAL, this.text, at)) {
      this.readMark(mark[0], mark.index);
      // A mark that was read has moved `from` past its whole construct, and the search goes on
      // there. A mark that means nothing leaves `from` alone, so it is skipped here and later
      // becomes part of the plain text around it.
      at = Math.max(this.from, mark.index + mark[0].length);
    }
    if (at === 0) return this.text ? [{ styles: [], text: this.text, url: null }] : [];
    this.addTextUntil(this.text.length);
    // Only the runs outside finished links are left by now, since closing a link pairs its own and
    // takes them out.
    pairMarkRuns(this.runs, this.strong);
    return joinPieces(this.pieces);
  }

  private readMark(mark: string, at: number): void {
    const { text } = this;
    const next = text.charAt(at + 1);
    if (mark === '\\') this.readEscape(next, at);
    else if (mark === '`') this.readCode(at);
    else if (mark === '$') this.readDollar(next, at);
    else if (mark === '*' || mark === '_' || mark === '~') this.readEmphasis(mark, at);
    else if (mark === '[') this.openBracket(mark, at);
    else if (mark === ']') this.closeBracket(at);
    else if (mark === '!') {
      if (next === '[') this.openBracket('![', at);
    } else if (mark === '&') {
      const entity = matchAt(ENTITY, text, at);
      if (entity) this.add(at, { text: entityText(entity) }, at + entity[0].length);
    } else if (mark === '<') {
      // A line break is tried before a link in angle brackets, as both begin with the same mark.
      const lineBreak = matchAt(LINE_BREAK, text, at)?.[0];
      if (lineBreak) this.add(at, { text: '\n' }, at + lineBreak.length);
      else this.addLink(autolinkAt(text, at));
    } else this.addLink(mark === '@' ? mailAddressAt(text, this.from, at) : webAddressAt(text, at));
  }

  /**
   * Pieces must be added from left to right. The plain text before `at` goes in first, and
   * everything up to `end` counts as read.
   */
  private add(at: number, piece: Piece, end: number): void {
    this.addTextUntil(at);
    this.pieces.push(piece);
    this.from = end;
  }

  private addTextUntil(end: number): void {
    if (end > this.from) this.pieces.push({ text: this.text.slice(this.from, end) });
    this.from = end;
  }

  /**
   * The link brings its own start because it may lie before the mark: a mail address is found by
   * its `@`, but begins with the name in front of it.
   */
  private addLink(link: Link | null): void {
    if (link) this.add(link.start, { text: link.text, url: link.url }, link.end);
  }

  /**
   * A formula comes first. If `\(` has no end, it falls through to a plain escape and shows `(`. A
   * backslash before a letter or at the end of the text stays visible.
   */
  private readEscape(next: string, at: number): void {
    if (next === '(' && this.readFormula(at, '\\(', '\\)')) return;
    if (next === '[' && this.readFormula(at, '\\[', '\\]')) return;
    if (ESCAPABLE.test(next)) this.add(at, { text: next }, at + 2);
  }

  /**
   * Two dollar signs that begin no formula are added as text together. Otherwise the second one
   * would be tried as the beginning of a formula of its own.
   */
  private readDollar(next: string, at: number): void {
    if (next !== '$') {
      if (this.isFormula(at)) this.readFormula(at, '$', '$');
    } else if (!this.readFormula(at, '$$', '$$')) this.add(at, { text: '$$' }, at + 2);
  }

  private readEmphasis(mark: string, at: number): void {
    // Most underscores belong to names.
    const isInWord = WORD.test(this.text.charAt(at - 1)) && WORD.test(this.text.charAt(at + 1));
    if (mark === '_' && isInWord) return;
    const run = markRunAt(this.text, at);
    // The run is shared between this list and its piece, so what the pairing changes in it later
    // reaches `joinPieces`.
    this.runs.push(run);
    this.add(at, { text: '', run }, at + run.length);
  }

  private readCode(at: number): void {
    this.codeMarks ??= findCodeMarks(this.text);
    const start = endOfRun(this.text, at);
    // Only a run of the same length closes the code. For a single backtick at 2 and its partner at
    // 4, `start` is 3 and reading goes on at 4 + 3 - 2 = 5.
    const end = this.codeMarks(start - at, start);
    if (end === undefined) this.add(at, { text: this.text.slice(at, start) }, start);
    else this.add(at, { text: codeText(this.text.slice(start, end)), isCode: true }, end + start - at);
  }

  /** Whether a dollar sign begins a formula. More often it means money, or a shell variable. */
  private isFormula(at: number): boolean {
    const end = this.next('$', at + 1);
    const { text } = this;
    // A letter or digit on the outer side of either dollar sign rules a formula out. In `$5 and
    // $6` the second sign is followed by 6, so both stay money.
    if (end === undefined || WORD.test(text.charAt(at - 1)) || WORD.test(text.charAt(end + 1))) return false;
    const tex = text.slice(at + 1, end);
    if (!tex || tex !== tex.trim() || tex.endsWith('\\') || tex.includes('`')) return false;
    // A TeX mark settles it, as in `a^2 + b`. Without one, the text must not look like prose, so
    // `$1 or 2$` stays as it is.
    return TEX_MARKS.test(tex) || !SECOND_WORD.test(tex);
  }

  private readFormula(at: number, opening: string, closing: string): boolean {
    const start = at + opening.length;
    const end = this.next(closing, start);
    const tex = this.text.slice(start, end ?? start).trim();
    // An empty formula is none, so `$$$$` stays text.
    if (end === undefined || !tex) return false;
    const text = this.text.slice(at, end + closing.length);
    const display = opening === '$$' || opening === '\\[';
    this.add(at, { text, math: { tex, display } }, at + text.length);
    return true;
  }

  /**
   * For one mark, `from` must not decrease between calls. A kept position that is still ahead is
   * then the nearest one, and a mark that is missing is searched for only once.
   */
  private next(mark: string, from: number): number | undefined {
    let at = this.found.get(mark) ?? -1;
    if (at < from) {
      at = this.text.indexOf(mark, from);
      if (at < 0) at = Number.POSITIVE_INFINITY;
      this.found.set(mark, at);
    }
    return at < this.text.length ? at : undefined;
  }

  private openBracket(text: string, at: number): void {
    const piece: Piece = { text };
    const textStart = at + text.length;
    this.add(at, piece, textStart);
    this.brackets.push({ piece, textStart, runsBefore: this.runs.length, isImage: text !== '[' });
  }

  private closeBracket(at: number): void {
    const bracket = this.brackets.pop();
    // Must be worked out before the next line lowers the count. In `[a [b](c) d](e)` the inner
    // link sets the count to 1; the outer bracket then leaves 0 open ones, 0 < 1, and stays text.
    const isInLink = this.brackets.length < this.bracketsInLink;
    this.bracketsInLink = Math.min(this.bracketsInLink, this.brackets.length);
    if (!bracket || (isInLink && !bracket.isImage)) return;

    const { piece, textStart, runsBefore, isImage } = bracket;
    const target =
      linkTargetAt(this.text, at + 1) ??
      (this.references && referenceAt(this.references, this.text, textStart, at));
    if (!target) return;
    this.add(at, { text: '', linkEnd: true }, target.end);
    // Pairing the runs inside the link on their own keeps emphasis from crossing its border. It
    // waits until a target is found, because the runs in ordinary brackets may still pair with
    // runs outside.
    pairMarkRuns(this.runs.splice(runsBefore), this.strong);
    piece.text = '';
    piece.linkStart = target.url;
    // An embedded picture's bytes are nothing to read.
    if (at === textStart) piece.text = target.url.replace(/^(data:[^,]*),.*/is, '$1');
    // An image is shown as a link to it, unless it is in a link itself.
    if (!isImage) this.bracketsInLink = this.brackets.length;
  }
}

function joinPieces(pieces: readonly Piece[]): MarkdownSpan[] {
  const spans: MarkdownSpan[] = [];
  const counts = new Map<SpanStyle, number>();
  // The outermost link decides the URL, so the picture in `[![c](d)](e)` leads to `e`.
  const links: string[] = [];
  let styles: SpanStyle[] = [];
  const count = (changed: readonly SpanStyle[] | undefined, by: number) => {
    if (!changed) return;
    for (const style of changed) counts.set(style, (counts.get(style) ?? 0) + by);
    // Builds a new array instead of changing the old one, which earlier spans still hold. Styles
    // are counted because the same one may be open more than once.
    styles = [...counts].flatMap(([style, times]) => (times > 0 ? style : []));
  };

  for (const { text, isCode, math, url, run, linkStart, linkEnd } of pieces) {
    // The order within a piece matters: styles that end here stop before the leftover marks are
    // shown, and those that begin here start after them.
    count(run?.ends, -1);
    if (linkStart !== undefined) links.push(linkStart);
    const shown = run ? run.mark.repeat(run.left) : text;
    if (shown) {
      const span: MarkdownSpan = {
        styles: isCode ? [...styles, 'code'] : styles,
        text: shown,
        // A link without a URL leads nowhere.
        url: (links[0] ?? url) || null,
        ...(math && { math }),
      };
      // Neighbours that look the same are merged, so an escape or a lone mark doesn't split the
      // text into several spans.
      const last = spans.at(-1);
      if (last && isAlike(last, span)) last.text += shown;
      else spans.push(span);
    }
    if (linkEnd) links.pop();
    count(run?.begins, 1);
  }
  return spans;
}

function isAlike(a: MarkdownSpan, b: MarkdownSpan): boolean {
  return (
    !a.math && !b.math && a.url === b.url && (a.styles === b.styles || a.styles.join() === b.styles.join())
  );
}

/** Returns a function that finds the next run of `length` backticks. It must be called from left to right. */
function findCodeMarks(text: string) {
  const runs = new Map<number, number[]>();
  for (const { 0: run, index } of text.matchAll(/`+/g)) {
    const places = runs.get(run.length);
    if (places) places.push(index);
    else runs.set(run.length, [index]);
  }
  // With the places in descending order, the next one is at the end of the array and passed ones
  // can be popped cheaply. They are gone after that, hence the order of calls.
  for (const places of runs.values()) places.reverse();
  return (length: number, from: number): number | undefined => {
    const places = runs.get(length);
    while (places?.length && (places.at(-1) ?? from) < from) places.pop();
    return places?.at(-1);
  };
}

function endOfRun(text: string, at: number): number {
  let end = at + 1;
  while (text[end] === text[at]) end += 1;
  return end;
}

/** Removes the space at both ends, which separates a backtick in the code from the marks. */
function codeText(text: string): string {
  // Line breaks become spaces first, so one at either end counts as a separating space. A single
  // space is removed from each end, and code made of spaces alone is kept.
  const line = text.replaceAll('\n', ' ');
  return line.startsWith(' ') && line.endsWith(' ') && line.trim() ? line.slice(1, -1) : line;
}

function entityText([, decimal, hex, name]: RegExpExecArray): string {
  if (name) return ENTITIES.get(name.toLowerCase()) ?? '';
  const code = decimal ? Number.parseInt(decimal, 10) : Number.parseInt(hex ?? '', 16);
  // `String.fromCodePoint` throws above 0x10ffff, so such numbers, like zero, give the replacement
  // character.
  return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : '\ufffd';
}
