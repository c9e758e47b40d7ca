/** How wide a message bubble may get. */
import { ui } from '@/theme/sizeTokens';
import {
  type Fence,
  type FencedBlockType,
  fencedBlockType,
  isClosingFence,
  openingFence,
} from '@/utils/markdownFences';

export const WOBBA_READING_COLUMN = ui.content.reading;
export const WOBBA_COLUMN_GUTTER = ui.space[4];
export const WOBBA_BUBBLE_ROW_SHARE = 0.85;
export const WOBBA_BUBBLE_MAX_WIDTH = 640;

const WIDE_BLOCKS: ReadonlySet<FencedBlockType> = new Set([
  'inline-ui',
  'a2ui',
  'mcp-ui-resource',
  'html-widget',
]);

export function wobbaBubbleMaxWidth(columnWidth: number): number {
  const column = Number.isFinite(columnWidth) ? Math.min(columnWidth, WOBBA_READING_COLUMN) : 0;
  const inner = Math.max(0, column - 2 * WOBBA_COLUMN_GUTTER);
  return Math.floor(Math.min(inner * WOBBA_BUBBLE_ROW_SHARE, WOBBA_BUBBLE_MAX_WIDTH) * 2) / 2;
}

/**
 * True for a text with an interface of the agent, which has no width of its own and therefore gets the widest bubble.
 */
export function wobbaBubbleFillsColumn(markdown: string | null | undefined): boolean {
  if (!markdown?.includes('```')) return false;
  let fence: Fence | null = null;
  for (const line of markdown.split('\n')) {
    if (fence) {
      if (isClosingFence(line, fence)) fence = null;
      continue;
    }
    fence = openingFence(line);
    if (fence && WIDE_BLOCKS.has(fencedBlockType(fence))) return true;
  }
  return false;
}
