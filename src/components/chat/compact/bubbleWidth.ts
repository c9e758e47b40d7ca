/** How wide a message bubble may get. */
import { ui } from '@/theme/sizeTokens';

export const WOBBA_READING_COLUMN = ui.content.reading;
export const WOBBA_COLUMN_GUTTER = ui.space[4];
export const WOBBA_BUBBLE_ROW_SHARE = 0.85;
export const WOBBA_BUBBLE_MAX_WIDTH = 640;

const FENCE = '```';
const UI_FENCE_NAMES: ReadonlySet<string> = new Set([
  'ui',
  'norvo-ui',
  'a2ui',
  'application/a2ui+json',
  'mcp-ui-resource',
  'html-widget',
]);

export function wobbaBubbleMaxWidth(columnWidth: number): number {
  const column = Number.isFinite(columnWidth) ? Math.min(columnWidth, WOBBA_READING_COLUMN) : 0;
  const inner = Math.max(0, column - 2 * WOBBA_COLUMN_GUTTER);
  return Math.floor(Math.min(inner * WOBBA_BUBBLE_ROW_SHARE, WOBBA_BUBBLE_MAX_WIDTH) * 2) / 2;
}

/** An interface that the agent draws has no width of its own: its bubble takes all that it may. */
export function wobbaBubbleFillsColumn(markdown: string | null | undefined): boolean {
  if (!markdown?.includes(FENCE)) return false;
  let insideFence = false;
  for (const written of markdown.split('\n')) {
    const line = written.trim();
    if (insideFence) insideFence = line !== FENCE;
    else if (line.startsWith(FENCE)) {
      if (UI_FENCE_NAMES.has(line.slice(FENCE.length).trim())) return true;
      insideFence = true;
    }
  }
  return false;
}
