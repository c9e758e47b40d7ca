/**
 * Finds the fenced blocks of markdown and their types. All code that cuts or reads a text by its fences uses this, so
 * that it finds the same blocks as the parser.
 */

export type FencedBlockType =
  'code-block' | 'mermaid' | 'inline-ui' | 'a2ui' | 'mcp-ui-resource' | 'html-widget' | 'norvo-submit';

export type Fence = {
  /** Empty when the fence names none. */
  language: string;
  /** The line that ends the block, trimmed. */
  closing: string;
};

const FENCE = /^(`{3,}|~{3,})([^`~]*)$/;
const USUAL_CLOSING = '```';

const TYPES_BY_LANGUAGE = new Map<string, FencedBlockType>([
  ['mermaid', 'mermaid'],
  ['ui', 'inline-ui'],
  ['norvo-ui', 'inline-ui'],
  ['a2ui', 'a2ui'],
  ['application/a2ui+json', 'a2ui'],
  ['mcp-ui-resource', 'mcp-ui-resource'],
  ['html-widget', 'html-widget'],
  ['norvo-submit', 'norvo-submit'],
]);

/** Null for a line that opens no fence. A line with further marks after the first ones is inline code, or struck through. */
export function openingFence(line: string): Fence | null {
  const [, closing, language] = FENCE.exec(line.trim()) ?? [];
  return closing === undefined || language === undefined ? null : { language: language.trim(), closing };
}

export function isClosingFence(line: string, fence: Fence): boolean {
  return line.trim() === fence.closing;
}

/** The text, in which a last block without an end gets one, so that another text can follow. */
export function withFencesClosed(text: string): string {
  let open: Fence | null = null;
  for (const line of text.split('\n')) {
    if (!open) open = openingFence(line);
    else if (isClosingFence(line, open)) open = null;
  }
  return open ? `${text}\n${open.closing}` : text;
}

/** A longer fence, or one of tildes, shows markdown that has fences of its own: whatever it names, it holds only code. */
export function fencedBlockType({ language, closing }: Fence): FencedBlockType {
  const type = closing === USUAL_CLOSING ? TYPES_BY_LANGUAGE.get(language) : undefined;
  return type ?? 'code-block';
}
