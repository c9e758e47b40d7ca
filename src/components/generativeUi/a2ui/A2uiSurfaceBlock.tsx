import type { InlineUiActions } from '@/components/markdown/markdownModel';

type A2uiSurfaceBlockProps = { source: string; incomplete: boolean; actions: InlineUiActions };

export function A2uiSurfaceBlock(_: A2uiSurfaceBlockProps) {
  return null;
}
