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

export type NumberedItem = { number: number; spans: MarkdownSpan[] };

/** A block is known by its place in the list. `incomplete` means that its closing fence has not come yet. */
export type MarkdownBlock =
  | { type: 'text'; content: MarkdownSpan[] }
  | { type: 'header'; level: 1 | 2 | 3 | 4 | 5 | 6; content: MarkdownSpan[] }
  | { type: 'horizontal-rule' }
  | { type: 'list'; items: MarkdownSpan[][] }
  | { type: 'numbered-list'; items: NumberedItem[] }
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
  | { type: 'table'; headers: string[]; rows: string[][] };

/** What interface that an agent made may do. */
export type InlineUiActions = {
  /** Sends a text as the user's reply; missing where nobody can answer. */
  onSend?: (text: string) => void;
  onOpenUrl: (url: string) => void;
  messageId?: string;
  sessionId?: string;
};
