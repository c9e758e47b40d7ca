/** Parses markdown into blocks. */
import { type Fence, fencedBlockType, isClosingFence, openingFence } from '@/utils/markdownFences';
import { type LinkReferences, referenceName } from './inlineLinks';
import { indentOf, isInsideItem, itemMarker, ListDraft, ListLevels } from './listDraft';
import type { HeaderLevel, MarkdownBlock, MarkdownSpan } from './markdownModel';
import { parseSpansWith } from './parseMarkdownSpans';
import { startsTable, tableCells } from './tableRows';

const LINE = /\r?\n/;
const HEADING = /^(#{1,6})[ \t]+(\S.*)$/;
const HEADER_LEVELS = [1, 2, 3, 4, 5, 6] as const;
const RULE = /^([-*_])[ \t]*(?:\1[ \t]*){2,}$/;
/** Three dashes below a line are a separator. More than that underline a title. */
const UNDERLINE = /^(?:(=+)|-{4,})$/;
const SLIGHT_INDENT = /^ {1,3}(?=\S)/;
const QUOTE = /^[ \t]*> ?/;
const MAX_QUOTES = 8;
const OPTIONS_START = '<options>';
const OPTIONS_END = '</options>';
const OPTION = /^<option>(.*)<\/option>$/;
const FORMULA_MARKS = [
  ['$$', '$$'],
  ['\\[', '\\]'],
] as const;
const REFERENCE =
  /^ {0,3}\[([^[\]^][^[\]]{0,998})\]:[ \t]*(\S+)(?:[ \t]+(?:"[^"]*"|'[^']*'|\([^()]*\)))?[ \t]*$/;
const BRACKETS = /\[([^[\]]{1,999})\](?!:)/g;

type SpansOf = (text: string) => MarkdownSpan[];
type Formula = { content: string; end: number; isOpen?: boolean };

export function parseMarkdown(markdown: string): MarkdownBlock[] {
  const lines = markdown.split(LINE);
  const references = markdown.includes(']:') ? findReferences(markdown, lines) : undefined;
  const spansOf: SpansOf = (text) => parseSpansWith(text, references);
  return new BlockReader(lines, spansOf, references).read();
}

/**
 * The numbers of the lines at which a text that is still being written can be cut without changing how its parts are
 * read.
 */
export function partStarts(lines: readonly string[]): number[] {
  const reader = unfinishedReader(lines.map(withoutBreak));
  const starts: number[] = [];
  while (reader.skipBlankLines()) {
    starts.push(reader.at);
    reader.readPart();
  }
  return starts;
}

/** The number of the line at which a formula begins whose end is still to be written; null if there is none. */
export function openFormulaStart(lines: readonly string[]): number | null {
  const reader = unfinishedReader(lines);
  reader.read();
  return reader.openFormulaStart;
}

function unfinishedReader(lines: readonly string[]): BlockReader {
  return new BlockReader(lines, () => [], undefined, 0, true);
}

/** Goes through the lines once. Where it looks ahead, the next line of the same kind ends the search. */
class BlockReader {
  at = 0;
  openFormulaStart: number | null = null;
  private readonly blocks: MarkdownBlock[] = [];
  /** How many list items the current line is in. */
  private listed = 0;

  constructor(
    private readonly lines: readonly string[],
    private readonly spansOf: SpansOf,
    private readonly references?: LinkReferences,
    private readonly quoted = 0,
    /** More lines may follow, so that a formula that none of these closes is one all the same. */
    private readonly isUnfinished = false,
  ) {}

  read(): MarkdownBlock[] {
    while (this.skipBlankLines()) this.readPart();
    return this.blocks;
  }

  /** Returns false at the end of the text. */
  skipBlankLines(): boolean {
    while (this.at < this.lines.length && !this.lineAt(this.at)) this.at += 1;
    return this.at < this.lines.length;
  }

  readPart(): void {
    const readSpecial = this.specialAt(this.at);
    if (readSpecial) readSpecial();
    else if (itemMarker(this.lines[this.at] ?? '')?.text) this.readList();
    else this.readParagraph();
  }

  private lineAt(at: number): string {
    return this.lines[at]?.trim() ?? '';
  }

  private add(block: MarkdownBlock): void {
    const { quoted, listed } = this;
    this.blocks.push({ ...block, ...(quoted && { quoted }), ...(listed && { listed }) });
  }

  /** Returns the method that reads the block beginning at this line. Null for a line of text, and for a list. */
  private specialAt(at: number): (() => void) | null {
    const line = this.lineAt(at);
    const fence = openingFence(line);
    if (fence) return () => this.readFence(fence);
    const heading = HEADING.exec(line);
    if (heading) return () => this.readHeading(heading);
    if (RULE.test(line)) return () => this.readRule();
    if (line.startsWith('>') && this.quoted < MAX_QUOTES) return () => this.readQuote();
    if (startsTable(line, this.lines[at + 1])) return () => this.readTable();
    const formula = this.formulaAt(at);
    if (formula) return () => this.readFormula(formula);
    const options = line === OPTIONS_START ? this.optionsAt(at) : null;
    if (options) return () => this.readOptions(options);
    return this.references && isReferenceTo(this.references, line) ? () => this.skipLine() : null;
  }

  private skipLine(): void {
    this.at += 1;
  }

  private readRule(): void {
    this.add({ type: 'horizontal-rule' });
    this.at += 1;
  }

  private readHeading([, marks = '', text = '']: RegExpExecArray): void {
    this.addHeading(HEADER_LEVELS[marks.length - 1], withoutClosingMarks(text));
    this.at += 1;
  }

  private addHeading(level: HeaderLevel | undefined, text: string): void {
    this.add({ type: 'header', level: level ?? 6, content: this.spansOf(text) });
  }

  private readFence(fence: Fence): void {
    const opening = this.lines[this.at] ?? '';
    const indent = opening.length - opening.trimStart().length;
    const start = this.at + 1;
    let end = start;
    while (end < this.lines.length && !isClosingFence(this.lines[end] ?? '', fence)) end += 1;
    const lines = this.lines.slice(start, end);
    this.at = end + 1;
    // The last line of an open block may only be the line break at its end.
    if (end >= this.lines.length && !lines.at(-1)) lines.pop();

    const content = (indent > 0 ? lines.map((line) => withoutIndent(line, indent)) : lines).join('\n');

    // What an agent quotes is not its own interface.
    const type = this.quoted > 0 ? 'code-block' : fencedBlockType(fence);
    const incomplete = end >= this.lines.length;
    if (type === 'code-block')
      this.add({ type, content, ...(fence.language && { language: fence.language }) });
    else if (type === 'inline-ui' || type === 'a2ui' || type === 'html-widget') {
      this.add({ type, content, incomplete });
    } else this.add({ type, content });
  }

  private readQuote(): void {
    const start = this.at;
    while (this.lineAt(this.at).startsWith('>')) this.at += 1;
    const lines = this.lines.slice(start, this.at).map((line) => line.replace(QUOTE, ''));
    const inside = new BlockReader(lines, this.spansOf, this.references, this.quoted + 1);
    const { listed } = this;
    for (const block of inside.read()) this.blocks.push(listed > 0 ? { ...block, listed } : block);
  }

  private readTable(): void {
    const headers = tableCells(this.lineAt(this.at));
    const rows: string[][] = [];
    for (this.at += 2; this.lineAt(this.at).includes('|'); this.at += 1) {
      rows.push(tableCells(this.lineAt(this.at), headers.length));
    }
    this.add({ type: 'table', headers, rows });
  }

  private formulaAt(at: number): Formula | null {
    const line = this.lineAt(at);
    const [opening, closing] = FORMULA_MARKS.find(([mark]) => line.startsWith(mark)) ?? [];
    if (!opening) return null;
    const content: string[] = [];
    let text = line.slice(opening.length);
    for (let end = at; ; text = this.lineAt(end)) {
      end += 1;
      const closed = text.indexOf(closing);
      content.push(closed < 0 ? text : text.slice(0, closed));
      if (closed >= 0) {
        const isWhole = closed + closing.length === text.length && content.some(Boolean);
        return isWhole ? { content: content.join('\n').trim(), end } : null;
      }
      if (this.isUnfinished && end >= this.lines.length) return { content: '', end, isOpen: true };
      const next = this.lineAt(end);
      if (!next || (next.startsWith(opening) && opening !== closing)) return null;
    }
  }

  private readFormula({ content, end, isOpen }: Formula): void {
    if (isOpen) this.openFormulaStart = this.at;
    const raw = this.lines.slice(this.at, end).join('\n').trim();
    this.add({ type: 'math', content, raw });
    this.at = end;
  }

  /** Reads a list of options. An answer that is still being written may end anywhere in it. */
  private optionsAt(start: number): { items: string[]; end: number } | null {
    const items: string[] = [];
    let at = start + 1;
    for (; at < this.lines.length; at += 1) {
      const line = this.lineAt(at);
      if (line === OPTIONS_END) return { items, end: at + 1 };
      const item = OPTION.exec(line)?.[1]?.trim();
      if (item) items.push(item);
      else if (line && !(line.startsWith('<') && at === this.lines.length - 1)) break;
    }
    return items.length > 0 || at >= this.lines.length ? { items, end: at } : null;
  }

  private readOptions({ items, end }: { items: string[]; end: number }): void {
    if (items.length > 0) this.add({ type: 'options', items });
    this.at = end;
  }

  private readParagraph(): void {
    const lines = [this.textLine()];
    for (this.at += 1; this.at < this.lines.length; this.at += 1) {
      const line = this.lineAt(this.at);
      const underline = lines.length === 1 ? UNDERLINE.exec(line) : null;
      if (underline) {
        this.addHeading(underline[1] ? 1 : 2, lines.join().trim());
        this.at += 1;
        return;
      }
      if (!line || this.specialAt(this.at) || this.interruptsText(this.at)) break;
      lines.push(this.textLine());
    }
    const content = this.spansOf(lines.join('\n'));
    if (content.length > 0) this.add({ type: 'text', content });
  }

  /** Removes a slight indentation. A deep one is intended. */
  private textLine(): string {
    const line = this.lines[this.at] ?? '';
    return this.listed > 0 ? line.trim() : line.trimEnd().replace(SLIGHT_INDENT, '');
  }

  /**
   * Whether the line ends a paragraph. An item with another number than 1 doesn't: a line of text may begin with a year
   * and a full stop.
   */
  private interruptsText(at: number): boolean {
    const line = this.lines[at] ?? '';
    const marker = itemMarker(line);
    if (marker?.text) return this.listed > 0 || marker.number === undefined || marker.number === 1;
    return this.listed > 0 && !isInsideItem(line);
  }

  /** The list ends at the first line that is neither an item nor indented. */
  private readList(): void {
    const levels = new ListLevels();
    let list: ListDraft | null = null;
    while (this.skipBlankLines()) {
      const line = this.lines[this.at] ?? '';
      const readSpecial = this.specialAt(this.at);
      const marker = readSpecial ? null : itemMarker(line);
      if (marker) {
        const place = levels.placeOf(marker);
        const isNumbered = place.number !== undefined;
        if (list && place.depth === 0 && list.isNumbered !== isNumbered) list = this.endList(list);
        list ??= new ListDraft(isNumbered);
        list.addItem(marker.text, place);
        this.at += 1;
      } else if (!isInsideItem(line)) break;
      else if (list && !readSpecial) {
        list.addLine(line.trim());
        this.at += 1;
      } else {
        list = this.endList(list);
        this.listed = levels.depthBelow(indentOf(line));
        if (readSpecial) readSpecial();
        else this.readParagraph();
        this.listed = 0;
      }
    }
    this.endList(list);
  }

  private endList(list: ListDraft | null): null {
    if (list) this.add(list.finish(this.spansOf));
    return null;
  }
}

/** Finds the link reference definitions. One that no link uses stays a line of the text. */
function findReferences(markdown: string, lines: readonly string[]): LinkReferences | undefined {
  const usedNames = new Set<string>();
  for (const [, name = ''] of markdown.matchAll(BRACKETS)) usedNames.add(referenceName(name));
  const references = new Map<string, string>();
  for (const line of lines) {
    const [, name = '', url = ''] = REFERENCE.exec(line) ?? [];
    const key = referenceName(name);
    if (url && usedNames.has(key) && !references.has(key)) references.set(key, url.replace(/^<(.*)>$/, '$1'));
  }
  return references.size > 0 ? references : undefined;
}

function isReferenceTo(references: LinkReferences, line: string): boolean {
  const name = definedReference(line);
  return name !== null && references.has(name);
}

/** The name for which the line defines a link's URL. */
export function definedReference(line: string): string | null {
  const name = REFERENCE.exec(line)?.[1];
  return name === undefined ? null : referenceName(name);
}

function withoutBreak(line: string): string {
  return line.replace(/\r?\n$/, '');
}

/** Removes the marks that a heading may also have at its end. */
function withoutClosingMarks(text: string): string {
  let end = text.length;
  while (end > 0 && text[end - 1] === '#') end -= 1;
  return end === 0 || /\s/.test(text.charAt(end - 1)) ? text.slice(0, end).trimEnd() : text;
}

/** Removes the indentation that code in a list item has as a whole. */
function withoutIndent(line: string, indent: number): string {
  const own = line.length - line.trimStart().length;
  return line.slice(Math.min(indent, own));
}
