/** Markdown as the plain text that a selection works on, with the place of each block in it. */
import { RecentMap } from '@/utils/RecentMap';
import { listItems } from './listItems';
import type { MarkdownBlock, MarkdownSpan } from './markdownModel';
import { parseMarkdown } from './parseMarkdown';

export type PlainSegments = {
  text: string;
  /** By the index of the block; null for one without text. */
  ranges: readonly ({ start: number; end: number } | null)[];
};

const BLOCK_SEPARATOR = '\n\n';

/** A selection needs the same text again whenever a handle moves. */
const recent = new RecentMap<string, PlainSegments>(4);

export function markdownPlainSegments(markdown: string): PlainSegments {
  const segments = recent.get(markdown) ?? flatten(parseMarkdown(markdown));
  recent.set(markdown, segments);
  return segments;
}

export function markdownPlainText(markdown: string): string {
  return markdownPlainSegments(markdown).text;
}

function flatten(blocks: readonly MarkdownBlock[]): PlainSegments {
  let text = '';
  const ranges = blocks.map((block) => {
    const own = textOf(block);
    if (!own) return null;
    if (text) text += BLOCK_SEPARATOR;
    text += own;
    return { start: text.length - own.length, end: text.length };
  });
  return { text, ranges };
}

function textOf(block: MarkdownBlock): string {
  switch (block.type) {
    case 'text':
    case 'header':
      return joined(block.content);
    case 'list':
    case 'numbered-list':
      return listItems(block)
        .map(({ depth, marker, spans }) => `${'  '.repeat(depth)}${marker} ${joined(spans)}`)
        .join('\n');
    case 'code-block':
      return block.content;
    case 'options':
      return block.items.join('\n');
    case 'table':
      return [block.headers, ...block.rows].map((cells) => cells.join('\t')).join('\n');
    case 'math':
      return block.raw;
    default:
      return '';
  }
}

function joined(spans: readonly MarkdownSpan[]): string {
  return spans.map(({ text }) => text).join('');
}
