import type { InlineUiActions } from '@/components/markdown/markdownModel';

type McpUiResourceBlockProps = { source: string; incomplete?: boolean; actions: InlineUiActions };

export function McpUiResourceBlock(_: McpUiResourceBlockProps) {
  return null;
}
