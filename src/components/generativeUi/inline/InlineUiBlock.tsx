import type { InlineUiActions } from '@/components/markdown/markdownModel';

type InlineUiBlockProps = { source: string; incomplete: boolean; actions: InlineUiActions };

export function InlineUiBlock(_: InlineUiBlockProps) {
  return null;
}
