/** Maps between the rendered blocks of a message and offsets in its plain text. */
import { markdownPlainSegments } from '@/components/markdown/markdownPlainText';
import {
  clampRange,
  orderedRange,
  type SelectionRange,
} from '@/components/markdown/selection/selectionRange';
import type { LayoutRect } from '@/components/ui/layout/computeLayout';

export type { SelectionRange };

/** Measured from the top of the markdown's container. */
type BlockLayout = { y: number; height: number };

/** By the block's place in the parsed markdown. */
export type BlockLayouts = Map<number, BlockLayout>;

/** Single lines aren't measured: their number is estimated from the block's height. */
const NOMINAL_LINE_HEIGHT = 26;

export function blockIndexAt(layouts: BlockLayouts, y: number): number | null {
  return nearest([...layouts], ([, block]) => distance(y, block.y, block.y + block.height))?.[0] ?? null;
}

/** Selects the whole text if there is no block, or one without text. */
export function initialRangeFor(markdown: string, blockIndex: number | null): SelectionRange {
  const { text, ranges } = markdownPlainSegments(markdown);
  return (blockIndex === null ? null : ranges[blockIndex]) ?? { start: 0, end: text.length };
}

/**
 * The rectangle of the selected lines, in window coordinates. `box` is the markdown's container, `fallback` the bubble.
 */
export function selectionAnchorInMarkdown(
  box: LayoutRect | null,
  markdown: string,
  layouts: BlockLayouts,
  range: SelectionRange,
  fallback: LayoutRect,
): LayoutRect {
  if (!box || box.height <= 0) return fallback;
  const { text, ranges } = markdownPlainSegments(markdown);
  const { start, end } = clampRange(orderedRange(range), text.length);
  const blocks = ranges.flatMap((span, index) => {
    const layout = layouts.get(index);
    return span && layout && layout.height > 0 ? [{ span, layout }] : [];
  });
  const bandAt = (offset: number, within: number) => {
    const block = nearest(blocks, ({ span }) => distance(within, span.start, span.end));
    return (
      block && lineBand(text.slice(block.span.start, block.span.end), offset - block.span.start, block.layout)
    );
  };

  const first = bandAt(start, start);
  const last = bandAt(end, Math.max(start, end - 1));
  if (!first || !last) return fallback;
  const top = Math.max(0, first.top);
  const { x, width } = fallback.width > 0 ? fallback : box;
  return { x, y: box.y + top, width, height: Math.max(top + 1, first.bottom, last.bottom) - top };
}

function lineBand(text: string, wanted: number, { y, height }: BlockLayout): { top: number; bottom: number } {
  const offset = Math.max(0, Math.min(text.length, wanted));
  const lines = text.split('\n');
  if (lines.length === 1) {
    const count = Math.max(1, Math.round(height / NOMINAL_LINE_HEIGHT));
    const line = Math.min(count - 1, Math.floor((offset / text.length) * count));
    return { top: y + (line * height) / count, bottom: y + ((line + 1) * height) / count };
  }
  // Each line of the text gets an equal share of the height, and may wrap within it.
  const before = text.slice(0, offset).split('\n');
  const line = before.length - 1;
  const progress = (before[line]?.length ?? 0) / (lines[line]?.length || 1);
  const row = height / lines.length;
  const slack = Math.max(0, row - NOMINAL_LINE_HEIGHT);
  return { top: y + line * row + slack * progress, bottom: y + (line + 1) * row };
}

/** The earlier one wins a tie. */
function nearest<T>(candidates: readonly T[], distanceOf: (candidate: T) => number): T | undefined {
  return candidates.reduce<T | undefined>(
    (best, candidate) => (best === undefined || distanceOf(candidate) < distanceOf(best) ? candidate : best),
    undefined,
  );
}

function distance(value: number, from: number, to: number): number {
  return Math.max(0, from - value, value - to);
}
