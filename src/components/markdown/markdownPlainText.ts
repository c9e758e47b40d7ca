/** Markdown as the plain text that a selection works on, with the place of each block in it. */
import { RecentMap } from '@/utils/RecentMap';
import { type PlainBlock, type PlainSpan, plainBlocks } from './plainBlocks';

export type PlainSegments = {
  text: string;
  /** By the index of the block; null for one without text. */
  ranges: readonly ({ start: number; end: number } | null)[];
};

const BLOCK_SEPARATOR = '\n\n';

/** A selection asks for the same text at every move of a handle. */
const recent = new RecentMap<string, PlainSegments>(4);

export function markdownPlainSegments(markdown: string): PlainSegments {
  const segments = recent.get(markdown) ?? flatten(plainBlocks(markdown));
  recent.set(markdown, segments);
  return segments;
}

export function markdownPlainText(markdown: string): string {
  return markdownPlainSegments(markdown).text;
}

function flatten(blocks: readonly PlainBlock[]): PlainSegments {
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

function textOf(block: PlainBlock): string {
  switch (block.type) {
    case 'text':
    case 'header':
      return joined(block.spans);
    case 'list':
      return block.items.map(({ marker, spans }) => `${marker} ${joined(spans)}`).join('\n');
    case 'code-block':
      return block.content;
    case 'options':
      return block.items.join('\n');
  }
}

function joined(spans: readonly PlainSpan[]): string {
  return spans.map(({ text }) => text).join('');
}
