/** The items of a list in reading order, each with its marker. */
import type { ItemPlace, MarkdownBlock, MarkdownSpan } from './markdownModel';

export type ListBlock = Extract<MarkdownBlock, { type: 'list' | 'numbered-list' }>;

export type ListItem = { depth: number; marker: string; checked?: boolean; spans: readonly MarkdownSpan[] };

export const LIST_BULLET = '•';
const OPEN_TASK = '☐';
const DONE_TASK = '☑';

export function listItems({ places, ...block }: ListBlock): ListItem[] {
  if (block.type === 'list') {
    return block.items.map((spans, index) => itemAt(spans, places?.[index] ?? { depth: 0 }));
  }
  return block.items.map(({ number, spans }, index) =>
    itemAt(spans, places?.[index] ?? { depth: 0, number }),
  );
}

function itemAt(spans: readonly MarkdownSpan[], { depth, number, checked }: ItemPlace): ListItem {
  const bullet = checked === undefined ? LIST_BULLET : checked ? DONE_TASK : OPEN_TASK;
  return { depth, marker: number === undefined ? bullet : `${number}.`, checked, spans };
}
