/** How far around a control presses still count. In browsers, the page's own style sheet gives a finger its 44 px. */
import { canHover } from '@/platform/canHover';

const FINGER_SIZE = 44;

/** What `hitSlop` is to phones, for the mouse: an unseen border that takes presses. */
export function hitArea(slop: number) {
  if (!canHover) return {};
  const edge = -slop;
  return {
    _web: {
      _after: { content: '""', position: 'absolute', top: edge, right: edge, bottom: edge, left: edge },
    },
  } as const;
}

/** For a line of text right above other controls: a finger's area lies over the line, and not over them. */
export const TOUCH_ABOVE = { _web: { _before: { top: -26, bottom: 0 } } } as const;

/** The `hitSlop` with which a phone's finger reaches enough of a control of this size. */
export function touchSlop(size: number): number {
  return Math.max(0, (FINGER_SIZE - size) / 2);
}

/** Between small controls: on touch screens, so wide that none takes the presses of its neighbour. */
export function touchGap(size: number, gap: number): number {
  return canHover ? gap : Math.max(gap, FINGER_SIZE - size);
}

/** As high or wide as looks best under a mouse, and enough for a finger. For fields, and rows without a gap. */
export function touchSize(size: number): number {
  return canHover ? size : Math.max(size, FINGER_SIZE);
}
