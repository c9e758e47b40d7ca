/** Markdown as blocks and spans: the one form that drawing, selecting and copying share. */

export type SpanStyle = 'italic' | 'bold' | 'semibold' | 'code' | 'strikethrough';

/** One run of text within a line. */
export type MarkdownSpan = {
  styles: readonly SpanStyle[];
  /** What is seen; of a formula its source as it was written. */
  text: string;
  url: string | null;
  math?: { tex: string; display: boolean };
};

type NumberedItem = { number: number; spans: MarkdownSpan[] };

/** Where an item of a list stands that holds more than plain items. */
export type ItemPlace = {
  /** 0 for the items of the outermost list. */
  depth: number;
  /** Missing for a bullet. */
  number?: number;
  /** Of a task: whether it is done. */
  checked?: boolean;
};

/** A block is known by its place in the list. `incomplete` means that its closing fence has not come yet. */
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
    /** Each cell is markdown, read when it is drawn. */
    | { type: 'table'; headers: string[]; rows: string[][] }
  );

export type HeaderLevel = 1 | 2 | 3 | 4 | 5 | 6;

type BlockPlace = {
  /** How many quotations it stands in. */
  quoted?: number;
  /** How many lists it stands in, below one of their items. */
  listed?: number;
};

/** What interface that an agent made may do. */
export type InlineUiActions = {
  /** Sends a text as the user's reply; missing where nobody can answer. */
  onSend?: (text: string) => void;
  onOpenUrl: (url: string) => void;
  messageId?: string;
  sessionId?: string;
};
