/** Places a card beside its anchor, inside the area it may use. Lengths are in window pixels. */
import type { LayoutRect } from '../layout/computeLayout';
import type { Edges } from './overlayGeometry';

/** The side of the anchor, followed by the edge that the card is aligned with. */
export type PopoverPlacement = 'bottom-start' | 'bottom-end' | 'top-start' | 'top-end';
type Side = 'top' | 'bottom';

export type PopoverRequest = {
  anchor: LayoutRect;
  viewport: Edges;
  placement: PopoverPlacement;
  width?: number;
  maxHeight: number;
  /** Distance between anchor and card. */
  offset: number;
  /** Null until the card has been measured. */
  contentHeight: number | null;
  /** With false, the card stays on its side, however little room there is. */
  flip?: boolean;
};

export type PlacedPopover = {
  left: number;
  width: number;
  maxHeight: number;
  side: Side;
  /** Position of the card's edge that faces the anchor. */
  edgeY: number;
};

/** Without a given width, the card is as wide as its anchor, within these bounds. */
const MIN_CHOSEN_WIDTH = 240;
const MAX_CHOSEN_WIDTH = 360;

export function resolvePopoverPosition({
  anchor,
  viewport,
  placement,
  width: wantedWidth = clamp(anchor.width, MIN_CHOSEN_WIDTH, MAX_CHOSEN_WIDTH),
  maxHeight,
  offset,
  contentHeight,
  flip = true,
}: PopoverRequest): PlacedPopover {
  const wantedSide: Side = placement.startsWith('top') ? 'top' : 'bottom';
  const edges = {
    top: clamp(anchor.y - offset, viewport.top, viewport.bottom),
    bottom: clamp(anchor.y + anchor.height + offset, viewport.top, viewport.bottom),
  };
  const room = { top: edges.top - viewport.top, bottom: viewport.bottom - edges.bottom };
  const otherSide: Side = wantedSide === 'top' ? 'bottom' : 'top';
  const needed = Math.min(contentHeight ?? maxHeight, maxHeight);
  const side =
    flip && room[wantedSide] < needed && room[otherSide] > room[wantedSide] ? otherSide : wantedSide;

  const width = Math.min(wantedWidth, viewport.right - viewport.left);
  const left = placement.endsWith('end') ? anchor.x + anchor.width - width : anchor.x;
  return {
    left: clamp(left, viewport.left, viewport.right - width),
    width,
    maxHeight: Math.min(maxHeight, room[side]),
    side,
    edgeY: edges[side],
  };
}

function clamp(value: number, least: number, largest: number): number {
  return Math.max(least, Math.min(largest, value));
}
