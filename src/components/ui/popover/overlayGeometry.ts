/** The frames and sizes of toasts and popovers. Lengths are in window pixels unless a name says "layout". */
import type { LayoutRect } from '../layout/computeLayout';
import { toWindowPx } from '../occlusion/occlusionPolicy';

export type Edges = { left: number; top: number; right: number; bottom: number };

export type PopoverSizeRule = {
  maxWidth: number;
  minWidth: number;
  gutter: number;
  maxHeight: number;
  minHeight: number;
  /** Share of the frame's height. */
  heightRatio: number;
};

export const POPOVER_SIZES = {
  machineSelector: {
    maxWidth: 320,
    minWidth: 220,
    gutter: 32,
    maxHeight: 420,
    minHeight: 220,
    heightRatio: 0.56,
  },
  quota: { maxWidth: 280, minWidth: 200, gutter: 48, maxHeight: 420, minHeight: 200, heightRatio: 0.5 },
  sessionSources: {
    maxWidth: 280,
    minWidth: 200,
    gutter: 48,
    maxHeight: 360,
    minHeight: 200,
    heightRatio: 0.5,
  },
} as const satisfies Record<string, PopoverSizeRule>;

/** The rule's minimum wins even if the frame is smaller. */
export function clampPopoverSize(
  frame: LayoutRect,
  rule: PopoverSizeRule,
): { width: number; maxHeight: number } {
  return {
    width: Math.min(rule.maxWidth, Math.max(rule.minWidth, frame.width - rule.gutter)),
    maxHeight: Math.min(
      rule.maxHeight,
      Math.max(rule.minHeight, Math.round(frame.height * rule.heightRatio)),
    ),
  };
}

export function scaleRect({ x, y, width, height }: LayoutRect, scale: number): LayoutRect {
  return {
    x: toWindowPx(x, scale),
    y: toWindowPx(y, scale),
    width: toWindowPx(width, scale),
    height: toWindowPx(height, scale),
  };
}

/** Before the shell is measured, its layout is not usable. */
export function resolveBounds(
  layoutRect: LayoutRect,
  shellWidth: number,
  scale: number,
  fallback: LayoutRect,
): LayoutRect {
  return shellWidth > 0 ? scaleRect(layoutRect, scale) : fallback;
}

export function toastFrameStyle({
  x,
  width,
}: LayoutRect): { left: number; width: number } | { left: 0; right: 0 } {
  return width > 0 ? { left: x, width } : { left: 0, right: 0 };
}

/** A popover that belongs to the sidebar may extend over it. */
export function frameForAnchor(frame: LayoutRect, anchor: LayoutRect): LayoutRect {
  return frame.width > 0 && anchor.x < frame.x ? { ...frame, x: 0, width: frame.x + frame.width } : frame;
}

/** Returns the part of a frame in which popovers may lie. */
export function popoverViewport(
  frame: LayoutRect,
  window: { width: number; height: number },
  insets: Edges,
  margin: number,
): Edges {
  const left = Math.max(frame.x, insets.left) + margin;
  const top = Math.max(frame.y, insets.top) + margin;
  const right = Math.min(frame.x + frame.width, window.width - insets.right) - margin;
  const bottom = Math.min(frame.y + frame.height, window.height - insets.bottom) - margin;
  return { left, top, right: Math.max(left, right), bottom: Math.max(top, bottom) };
}
