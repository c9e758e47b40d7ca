/** The size and place of the selection menu, and which touches close it. Lengths are in window pixels. */
import type { LayoutRect } from '@/components/ui/layout/computeLayout';
import { ui } from '@/theme/sizeTokens';
import type { MessageSelectionMenu } from './messageSelectionStore';

type Size = { width: number; height: number };
type Point = { x: number; y: number };

export const MENU_CELL = { width: 64, height: 60 };
export const MENU_INNER_SPACING = ui.space[1];
/** The room that the selection's handles need around the text. */
export const HANDLE_CLEARANCE = ui.space[6];
const CELLS_PER_ROW = 5;

export function menuSize(count: number): Size {
  const columns = Math.max(1, Math.min(count, CELLS_PER_ROW));
  const rows = Math.max(1, Math.ceil(count / CELLS_PER_ROW));
  return {
    width: columns * MENU_CELL.width + 2 * MENU_INNER_SPACING,
    height: rows * MENU_CELL.height + 2 * MENU_INNER_SPACING,
  };
}

/** Places the menu above the anchor, else below it, else at the top of the window. */
export function placeSelectionMenu(request: {
  anchor: LayoutRect;
  menu: Size;
  window: Size;
  insets: { top: number; bottom: number };
  gap: number;
  margin: number;
  handleClearance?: number;
}): { left: number; top: number; above: boolean } {
  const { anchor, menu, window, insets, gap, margin, handleClearance = 0 } = request;
  const centred = anchor.x + (anchor.width - menu.width) / 2;
  const left = Math.max(margin, Math.min(centred, window.width - margin - menu.width));
  const highest = insets.top + margin;
  const above = anchor.y - handleClearance - gap - menu.height;
  if (above >= highest) return { left, top: above, above: true };
  const below = anchor.y + anchor.height + handleClearance + gap;
  const fitsBelow = below + menu.height <= window.height - insets.bottom - margin;
  return fitsBelow ? { left, top: below, above: false } : { left, top: highest, above: true };
}

/**
 * A touch on or near the bubble changes the selection, and one on the visible menu chooses an entry. Any other closes
 * the menu.
 */
export function touchClosesMenu(
  point: Point,
  { anchor, bubbleAnchor, dragging }: Pick<MessageSelectionMenu, 'anchor' | 'bubbleAnchor' | 'dragging'>,
  card: LayoutRect,
): boolean {
  if ([anchor, bubbleAnchor].some((frame) => pointInFrame(point, frame, HANDLE_CLEARANCE))) return false;
  return dragging || !pointInFrame(point, card);
}

function pointInFrame({ x, y }: Point, frame: LayoutRect, slack = 0): boolean {
  return (
    x >= frame.x - slack &&
    x <= frame.x + frame.width + slack &&
    y >= frame.y - slack &&
    y <= frame.y + frame.height + slack
  );
}
