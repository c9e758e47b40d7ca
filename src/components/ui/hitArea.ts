/**
 * Enlarges the area around a control in which a press counts. In browsers, the page's own style sheet gives
 * every control 44 px for a finger.
 */
import { canHover } from '@/platform/canHover';

const FINGER_SIZE = 44;

/** The counterpart of `hitSlop` for the mouse: an invisible border that takes presses. */
export function hitArea(slop: number) {
  if (!canHover) return {};
  const edge = -slop;
  return {
    _web: {
      _after: { content: '""', position: 'absolute', top: edge, right: edge, bottom: edge, left: edge },
    },
  } as const;
}

/** For a line of text right above other controls: the area for a finger extends upwards only. */
export const TOUCH_ABOVE = { _web: { _before: { top: -26, bottom: 0 } } } as const;

/** The `hitSlop` that makes a control of this size large enough for a finger on a phone. */
export function touchSlop(size: number): number {
  return Math.max(0, (FINGER_SIZE - size) / 2);
}

/** The gap between small controls. On touch screens it is wide enough that none takes the presses of its neighbour. */
export function touchGap(size: number, gap: number): number {
  return canHover ? gap : Math.max(gap, FINGER_SIZE - size);
}

/**
 * The height or width of a control: `size` for a mouse, and at least what a finger needs on touch screens.
 * For fields, and rows without a gap.
 */
export function touchSize(size: number): number {
  return canHover ? size : Math.max(size, FINGER_SIZE);
}
