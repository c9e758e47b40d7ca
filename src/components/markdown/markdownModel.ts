/** Markdown as blocks and spans: the form that rendering, selecting and copying share. */

export type SpanStyle = 'italic' | 'bold' | 'semibold' | 'code' | 'strikethrough';

/** One run of text within a line. */
export type MarkdownSpan = {
  styles: readonly SpanStyle[];
  /** The visible text; for a formula, its source as it was written. */
  text: string;
  url: string | null;
  math?: { tex: string; display: boolean };
};

type NumberedItem = { number: number; spans: MarkdownSpan[] };

/** The place of an item in a list that contains more than plain items. */
export type ItemPlace = {
  /** 0 for the items of the outermost list. */
  depth: number;
  /** Missing for a bullet. */
  number?: number;
  /** For a task: whether it is done. */
  checked?: boolean;
};

/** A block is identified by its index. `incomplete` means that its closing fence has not come yet. */
export type MarkdownBlock = BlockPlace &
  (
    | { type: 'text'; content: MarkdownSpan[] }
    | { type: 'header'; level: HeaderLevel; content: MarkdownSpan[] }
    | { type: 'horizontal-rule' }
    | { type: 'list'; items: MarkdownSpan[][]; places?: ItemPlace[] }
    | { type: 'numbered-list'; items: NumberedItem[]; places?: ItemPlace[] }
    | { type: 'code-block'; language?: string; content: string }
    | { type: 'mermaid'; content: string }
    | { type: 'inline-ui'; content: string; incomplete: boolean }
    | { type: 'a2ui'; content: string; incomplete: boolean }
    | { type: 'mcp-ui-resource'; content: string }
    | { type: 'html-widget'; content: string; incomplete: boolean }
    | { type: 'norvo-submit'; content: string }
    | { type: 'options'; items: string[] }
    | { type: 'math'; content: string; raw: string }
    /** Each cell is markdown, which is parsed when it renders. */
    | { type: 'table'; headers: string[]; rows: string[][] }
  );

export type HeaderLevel = 1 | 2 | 3 | 4 | 5 | 6;

type BlockPlace = {
  /** How many quotations the block is in. */
  quoted?: number;
  /** How many lists the block is in, below one of their items. */
  listed?: number;
};
